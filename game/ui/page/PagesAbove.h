// Tells the game when a page appears above it or goes: the level in play pauses meanwhile. A toast keeps nobody from playing.
#pragma once

#include <vector>

#include "engine/core/Ref.h"

namespace Taplo {

class PageBase;

class PagesAbove {
public:
    void Add(PageBase& page);  // it may appear
    bool IsEmpty() const { return _pages.empty(); }
    // Publishes the next event that is due, if any. What has appeared comes before what has gone, so that the game does not go
    // on for a moment when one page takes another's place.
    bool TellNext();

private:
    struct Entry {
        engine::Ref<PageBase> page;
        bool isTold = false;
    };
    std::vector<Entry> _pages;
};

}  // namespace Taplo
