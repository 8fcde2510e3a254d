// Base of list items that can be tapped, and sorted where the list needs it.
#pragma once

#include "game/ui/node/Node.h"

namespace Taplo {

class ItemBase : public Node {
public:
    virtual void OnPointerClick(const engine::PointerEvent&) {}
    // Below 0 when this item comes first, above 0 when the other one does. Items that are sorted must say how.
    virtual int CompareTo(const ItemBase& other) const;

    unsigned Taking() const override { return engine::TakesClick; }
    void PointerClick(const engine::PointerEvent& event) override;  // unless its page is locked
};

}  // namespace Taplo
