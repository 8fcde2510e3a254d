// A node that shows a text in the label beside it, with values filled into a template:
//
//     _progress->SetText("^1/^2");
//     _progress->SetData({3, 10});  // 3/10
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/ui/node/Node.h"

namespace Taplo {

class Text : public Node {
public:
    std::string parameter;  // the template, as SetText got it

    void SetValue(std::string_view value);  // the template stays
    void SetText(std::string_view text);
    // The first value takes the place of ^1, and so on. Markers without a value stay.
    void SetData(const std::vector<int>& values);
    void SetData(const std::vector<std::string>& values);
};

}  // namespace Taplo
