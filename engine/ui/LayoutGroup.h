// Places its children in a row, a column or a grid, and can take the size that they need.
#pragma once

#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace engine {

enum class LayoutKind { Row, Column, Grid };

class LayoutGroup final : public Component {
public:
    LayoutKind kind = LayoutKind::Column;
    Vec4 padding;  // left, bottom, right, top
    Vec2 spacing;
    Vec2 cell;                                   // size of a grid's cells
    Vec2 align{0.5f, 1};                         // where the children stand in the room that is left: (0, 0) bottom left
    bool fitsWidth = false, fitsHeight = false;  // its own rectangle follows the content
    bool stretchesWidth = false, stretchesHeight = false;  // children fill the other direction

    // At once; otherwise when it appears and before each frame is drawn. True when something took another size, which
    // others may have to follow.
    bool LayOut();
    void Enabled() override;
    void LateUpdate() override;
};

// The rectangle follows what its label needs. A text that decides about the width neither wraps nor shrinks.
class FitText final : public Component {
public:
    bool width = false, height = true;
    Vec2 padding;

    bool LayOut();  // as a group does
    void Enabled() override;
    void LateUpdate() override;
};

// The element and, when asked, everything active below it, innermost first.
void RebuildLayout(SceneObject& object, bool recursive);

}  // namespace engine
