// Reads what designers write; the format is explained in Skeleton.h.
#include <algorithm>

#include "engine/anim/Skeleton.h"
#include "engine/scene/TemplateText.h"
#include "engine/ui/TextStyles.h"

namespace engine {

class SkeletonReader {
public:
    SkeletonReader(Skeleton& skeleton, const std::string& file) : _skeleton(skeleton), _file(file) {}

    void Read(const Template::Element& root) {
        for (auto& from : root.placement)
            _mistakes.Try([&] { from.key == "mix" ? ReadValue(from, _skeleton._mix) : from.Fail("a skeleton only has mix"); });
        if (root.children.empty() || root.children[0].name != "parts")
            throw FileMistake(_file, root.line, "the first thing in '" + root.name + "' is 'parts'");
        for (auto& part : root.children[0].children) AddPart(part, -1);
        _mistakes.ThrowIfAny();
        _skeleton._animations.reserve(root.children.size());
        for (auto& animation : std::span(root.children).subspan(1)) AddAnimation(animation);
        _mistakes.ThrowIfAny();
    }

private:
    using Element = Template::Element;
    using Animation = Skeleton::Animation;
    using Line = Skeleton::Line;

    [[noreturn]] void Fail(int line, const std::string& what) const { throw FileMistake(_file, line, what); }

    void AddPart(const Element& element, int parent) {
        const int number = int(_skeleton._parts.size());
        _mistakes.Try([&] {
            if (Find(element.name) >= 0) Fail(element.line, "there is a part '" + element.name + "' already");
            if (!element.components.empty())
                Fail(element.components[0].line, "lines with + belong to the animations, below the parts");
        });
        Skeleton::Part& part = _skeleton._parts.emplace_back();
        part.name = element.name;
        part.parent = parent;
        part.style.wraps = false;
        for (auto& from : element.placement) _mistakes.Try([&] { Read(from, part); });
        if (std::ranges::find(element.placement, "lowerColor", &Attribute::key) == element.placement.end())
            part.lowerColor = part.style.color;
        for (auto& child : element.children) AddPart(child, number);
    }

    void Read(const Attribute& from, Skeleton::Part& part) {
        const std::string& key = from.key;
        if (key == "at") return ReadValue(from, part.at);
        if (key == "turn") return ReadValue(from, part.turn);
        if (key == "pivot") return ReadValue(from, part.pivot);
        if (key == "alpha") return ReadValue(from, part.tint.a);
        if (key == "add") return ReadValue(from, part.shines);
        if (key == "hidden") return ReadValue(from, part.isHidden);
        if (key == "text") return ReadValue(from, part.text);
        if (key == "lowerColor") return ReadValue(from, part.lowerColor);
        if (key == "edge") return ReadValue(from, part.edge);
        if (key == "edgeWidth") return ReadValue(from, part.edgeWidth);
        if (key == "box") return ReadValue(from, part.box);
        if (key == "arc") return ReadValue(from, part.arc);
        if (key == "picture") return void(part.picture = _skeleton.AddPicture(from));
        if (key == "scale") {
            Factor factor;
            ReadValue(from, factor);
            return void(part.scale = factor.value);
        }
        if (key == "tint") {
            const float alpha = part.tint.a;
            ReadValue(from, part.tint);
            return void(part.tint.a *= alpha);
        }
        const auto look = std::ranges::find(TextStyleKeys(), key, &TextStyleKey::name);
        if (look == TextStyleKeys().end()) from.Fail("no part has such a key");
        look->read(from)(part.style);
    }

    void AddAnimation(const Element& element) {
        Animation animation;
        animation.name = element.name;
        _mistakes.Try([&] {
            if (_skeleton.Find(element.name)) Fail(element.line, "there is an animation '" + element.name + "' already");
        });
        float seconds = 0;
        for (auto& from : element.placement)
            _mistakes.Try([&] {
                if (from.key == "seconds") return ReadValue(from, seconds);
                if (from.key != "like") from.Fail("an animation only has seconds and like");
                const auto* other = _skeleton.Find(from.value);
                if (!other) from.Fail("there is no animation '" + from.value + "' above this one");
                animation.lines = other->lines;
            });
        for (auto& part : element.children) _mistakes.Try([&] { AddLines(part, animation); });
        for (auto& line : animation.lines) animation.seconds = std::max(animation.seconds, line.keys.back().time);
        if (seconds > 0 && seconds < animation.seconds)
            _mistakes.Try([&] { Fail(element.line, "seconds: its last line comes later"); });
        animation.seconds = std::max(animation.seconds, seconds);
        _skeleton._animations.push_back(std::move(animation));
    }

    void AddLines(const Element& element, Animation& animation) {
        const int part = Find(element.name);
        if (part < 0) Fail(element.line, "there is no part '" + element.name + "'");
        if (!element.children.empty()) Fail(element.children[0].line, "what a part does stands in lines with +");
        Imitate(element, part, animation);

        std::vector<Line> own;
        float before = -1;
        for (auto& component : element.components) {
            float time = 0;
            const Attribute at{"+", component.type, true, _file, component.line};
            ReadValue(at, time);
            if (time <= before) at.Fail("the times grow from line to line");
            before = time;
            _mistakes.Try([&] { AddKeys(component, part, time, own); });
        }
        for (auto& line : own) Place(std::move(line), animation);

        const bool isFaded =
            std::ranges::any_of(animation.lines, [&](auto& line) { return line.part == part && line.change == Skeleton::Alpha; });
        if (_skeleton._parts[std::size_t(part)].isHidden && !isFaded)
            animation.lines.push_back({part, Skeleton::Alpha, {{0, {1, 1, 1, 1}, {}}}});
    }

    // like=part later=seconds
    void Imitate(const Element& element, int part, Animation& animation) {
        float later = 0;
        std::vector<Line> copies;
        for (auto& from : element.placement) {
            if (from.key == "later") {
                ReadValue(from, later);
                continue;
            }
            if (from.key != "like") from.Fail("a part's line in an animation only has like and later");
            const int other = Find(from.value);
            for (auto& line : animation.lines)
                if (line.part == other) copies.push_back(line);
            if (copies.empty()) from.Fail("no '" + from.value + "' moves above this line");
        }
        for (auto& line : copies) {
            line.part = part;
            for (auto& key : line.keys) key.time += later;
            Place(std::move(line), animation);
        }
    }

    void AddKeys(const Template::ComponentLine& component, int part, float time, std::vector<Line>& lines) {
        EaseSettings ease{.ease = Ease::InOutSine};
        for (auto& from : component.attributes)
            if (from.key == "ease") ReadValue(from, ease.ease);
        for (auto& from : component.attributes) {
            if (from.key == "ease") continue;
            const auto [change, value] = ReadChange(from);
            auto line = std::ranges::find(lines, change, &Line::change);
            if (line == lines.end()) line = lines.insert(line, {part, change, {}});
            line->keys.push_back({time, value, ease});
        }
    }

    std::pair<Skeleton::Change, Vec4> ReadChange(const Attribute& from) {
        const auto number = [&] {
            float value = 0;
            ReadValue(from, value);
            return Vec4{value, 0, 0, 0};
        };
        if (from.key == "turn") return {Skeleton::Turn, number()};
        if (from.key == "alpha") return {Skeleton::Alpha, number()};
        if (from.key == "sweep") return {Skeleton::Sweep, number()};
        if (from.key == "picture") return {Skeleton::Picture, {float(_skeleton.AddPicture(from)), 0, 0, 0}};
        if (from.key == "at") {
            Vec2 at;
            ReadValue(from, at);
            return {Skeleton::At, {at.x, at.y, 0, 0}};
        }
        if (from.key == "scale") {
            Factor scale;
            ReadValue(from, scale);
            return {Skeleton::Scale, {scale.value.x, scale.value.y, 1, 1}};
        }
        if (from.key == "tint") {
            Color tint;
            ReadValue(from, tint);
            return {Skeleton::Tint, {tint.r, tint.g, tint.b, tint.a}};
        }
        from.Fail("is none of: at, turn, scale, tint, alpha, picture, sweep, ease");
    }

    static void Place(Line line, Animation& animation) {
        std::erase_if(animation.lines, [&](auto& old) { return old.part == line.part && old.change == line.change; });
        animation.lines.push_back(std::move(line));
    }

    int Find(std::string_view part) const {
        const auto found = std::ranges::find(_skeleton._parts, part, &Skeleton::Part::name);
        return found == _skeleton._parts.end() ? -1 : int(found - _skeleton._parts.begin());
    }

    Skeleton& _skeleton;
    const std::string& _file;
    Mistakes _mistakes;
};

std::shared_ptr<Skeleton> Skeleton::Parse(std::string_view text, const std::string& file) {
    auto made = std::make_shared<Skeleton>();
    SkeletonReader(*made, file).Read(ReadElements(text, file, {}));
    return made;
}

}  // namespace engine
