#include "engine/ui/LayoutGroup.h"

#include <cmath>

#include "engine/scene/ComponentType.h"
#include "engine/scene/RectLayout.h"
#include "engine/ui/Label.h"

namespace engine {

template <>
const EnumNames<LayoutKind>& NamesOf<LayoutKind>() {
    static const EnumNames<LayoutKind> names{
        {"row", LayoutKind::Row}, {"column", LayoutKind::Column}, {"grid", LayoutKind::Grid}};
    return names;
}

static const auto groupType = Describe<LayoutGroup>("LayoutGroup")
                                  .Field("kind", &LayoutGroup::kind)
                                  .Field("padding", &LayoutGroup::padding)
                                  .Field("spacing", &LayoutGroup::spacing)
                                  .Field("cell", &LayoutGroup::cell)
                                  .Field("align", &LayoutGroup::align)
                                  .Field("fitsWidth", &LayoutGroup::fitsWidth)
                                  .Field("fitsHeight", &LayoutGroup::fitsHeight)
                                  .Field("stretchesWidth", &LayoutGroup::stretchesWidth)
                                  .Field("stretchesHeight", &LayoutGroup::stretchesHeight);
static const auto fitType = Describe<FitText>("FitText")
                                .Field("width", &FitText::width)
                                .Field("height", &FitText::height)
                                .Field("padding", &FitText::padding);

namespace {

// Differences that nobody sees must not keep the layout busy.
constexpr float kVisible = 0.01f;

bool Differ(Vec2 a, Vec2 b) { return std::abs(a.x - b.x) > kVisible || std::abs(a.y - b.y) > kVisible; }

bool Resize(RectLayout& rect, Vec2 size) {
    if (!Differ(rect.Size(), size)) return false;
    rect.SetSize(size);
    return true;
}

template <class Visitor>
void ForEachPlaced(const SceneObject& parent, Visitor visitor) {
    for (auto* child : parent.Children())
        if (child->IsActiveSelf() && !child->IsDoomed() && child->Rect()) visitor(*child->Rect());
}

// What the children fill, without the padding, and how many stand side by side.
struct Content {
    Vec2 size;
    int columns = 1, count = 0;
};

Content Measure(const LayoutGroup& group, float width) {
    int count = 0;
    Vec2 sum, largest;
    ForEachPlaced(group.Object(), [&](RectLayout& child) {
        const Vec2 size = child.Size();
        ++count;
        sum += size;
        largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
    });
    if (count == 0) return {};

    const Vec2 gaps = group.spacing * float(count - 1);
    if (group.kind == LayoutKind::Row) return {{sum.x + gaps.x, largest.y}, count, count};
    if (group.kind == LayoutKind::Column) return {{largest.x, sum.y + gaps.y}, 1, count};

    const Vec2 step = group.cell + group.spacing;
    const float fitting = group.fitsWidth ? std::ceil(std::sqrt(float(count)))  // as good as square
                                          : (width + group.spacing.x + kVisible) / std::max(step.x, 1.0f);
    const int columns = int(std::clamp(fitting, 1.0f, float(count)));
    const int rows = (count + columns - 1) / columns;
    return {step * Vec2{float(columns), float(rows)} - group.spacing, columns, count};
}

bool Arrange(const LayoutGroup& group, const Box& room, const Content& content) {
    const auto& [size, columns, count] = content;
    const Vec2 spare = room.Size() - size;
    Vec2 pen = room.min + Vec2{spare.x * group.align.x, spare.y * group.align.y + size.y};  // top left corner of the next child
    const float left = pen.x;
    int placed = 0;
    bool isResized = false;
    ForEachPlaced(group.Object(), [&](RectLayout& child) {
        Vec2 own = group.kind == LayoutKind::Grid ? group.cell : child.Size();
        if (group.kind == LayoutKind::Column && group.stretchesWidth) own.x = room.Width();
        if (group.kind == LayoutKind::Row && group.stretchesHeight) own.y = room.Height();
        isResized |= Resize(child, own);

        Vec2 corner = pen;
        if (group.kind == LayoutKind::Column) corner.x = room.min.x + (room.Width() - own.x) * group.align.x;
        if (group.kind == LayoutKind::Row) corner.y = room.min.y + (room.Height() - own.y) * group.align.y + own.y;
        const Vec2 place = corner + own * (child.Pivot() - Vec2{0, 1});
        const Vec3 now = child.Object().LocalPosition();
        if (Differ(now.XY(), place)) child.Object().SetLocalPosition({place, now.z});

        pen.x += own.x + group.spacing.x;
        if (++placed % columns > 0) return;
        const int missing = std::max(placed + columns - count, 0);  // in a grid's last line
        pen = {left + float(missing) * (own.x + group.spacing.x) * group.align.x, pen.y - own.y - group.spacing.y};
    });
    return isResized;
}

}  // namespace

bool LayoutGroup::LayOut() {
    if (!Rect()) return false;
    RectLayout& own = *Rect();
    const Vec2 edges{padding.x + padding.z, padding.y + padding.w};
    const Content content = Measure(*this, own.Size().x - edges.x);
    const Vec2 size = own.Size(), needed = content.size + edges;
    const bool isResized = Resize(own, {fitsWidth ? needed.x : size.x, fitsHeight ? needed.y : size.y});

    Box room = own.LocalRect();
    room.min += {padding.x, padding.y};
    room.max -= {padding.z, padding.w};
    return Arrange(*this, room, content) || isResized;
}

bool FitText::LayOut() {
    auto* label = Get<Label>();
    if (!label || !Rect()) return false;
    if (width && (label->Style().wraps || label->Style().shrinks)) {  // each fit would narrow the next
        TextStyle& style = label->EditStyle();
        style.wraps = style.shrinks = false;
    }
    const Vec2 size = Rect()->Size();
    const Vec2 text = label->PreferredSize();
    const Vec2 needed = Vec2{std::ceil(text.x), std::ceil(text.y)} + padding;
    return Resize(*Rect(), {width ? needed.x : size.x, height ? needed.y : size.y});
}

// One look at everything that arranges itself, innermost first.
static bool LayOutAll(SceneObject& object, bool recursive) {
    bool isResized = false;
    if (recursive)
        for (auto* child : object.Children())
            if (child->IsActiveSelf()) isResized |= LayOutAll(*child, true);
    for (auto& component : object.Components()) {
        if (!component->IsEnabled()) continue;
        if (auto* text = dynamic_cast<FitText*>(component.get())) isResized |= text->LayOut();
        if (auto* group = dynamic_cast<LayoutGroup*>(component.get())) isResized |= group->LayOut();
    }
    return isResized;
}

void RebuildLayout(SceneObject& object, bool recursive) {
    // A new width may change the height that a text inside needs, so those inside look again.
    constexpr int kMostRounds = 4;
    for (int round = 0; round < kMostRounds && LayOutAll(object, recursive) && recursive; ++round) {
    }
}

// The outermost group sees to all below it: the inner sizes must be known first.
static void RebuildOutermost(Component& component) {
    const auto* above = component.Object().Parent();
    if (!above || !above->GetInParents<LayoutGroup>()) RebuildLayout(component.Object(), true);
}

void LayoutGroup::Enabled() { RebuildOutermost(*this); }
void LayoutGroup::LateUpdate() { RebuildOutermost(*this); }
void FitText::Enabled() { RebuildOutermost(*this); }
void FitText::LateUpdate() { RebuildOutermost(*this); }

}  // namespace engine
