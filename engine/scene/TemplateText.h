// The text of a template file, read into a tree of elements, with what it includes merged in.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Template.h"

namespace engine {

Template::Element ReadElements(std::string_view text, const std::string& file, const Template::Finder& find);

// Gathers the mistakes of a file, so that a designer sees all of them at once.
class Mistakes {
public:
    template <class Step>
    void Try(Step step) {
        try {
            step();
        } catch (const FileMistake& mistake) {
            _all.push_back(mistake);
        }
    }
    void ThrowIfAny() const;

private:
    std::vector<FileMistake> _all;
};

}  // namespace engine
