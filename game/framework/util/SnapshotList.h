// A list that may be changed while it is being walked: the walk sees the list as it was when it began.
#pragma once

#include <memory>
#include <vector>

namespace Taplo {

// Walking copies nothing and allocates nothing. Whoever changes the list during a walk changes a copy.
template <class T>
class SnapshotList {
public:
    using Items = std::vector<T>;

    std::shared_ptr<const Items> Snapshot() const { return _items; }
    const Items& Now() const { return *_items; }
    Items& Change() {
        if (_items.use_count() > 1) _items = std::make_shared<Items>(*_items);
        return *_items;
    }

private:
    std::shared_ptr<Items> _items = std::make_shared<Items>();
};

}  // namespace Taplo
