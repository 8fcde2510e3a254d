#include "engine/anim/Skeleton.h"

#include <algorithm>
#include <stdexcept>

namespace engine {

Skeleton::Pose Skeleton::Part::Rest() const {
    Pose rest;
    rest[Scale] = rest[Tint] = {1, 1, 1, 1};
    rest[Alpha].x = isHidden ? 0 : 1;
    rest[Picture].x = float(picture);
    rest[Sweep].x = 1;
    return rest;
}

Vec4 Skeleton::Line::At(float time) const {
    const auto next = std::ranges::find_if(keys, [&](auto& key) { return key.time > time; });
    if (next == keys.begin()) return next->value;
    const Key& before = *std::prev(next);
    if (next == keys.end() || change == Picture) return before.value;
    const float part = EaseAt(next->ease, time - before.time, next->time - before.time);
    return before.value + (next->value - before.value) * part;
}

void Skeleton::Animation::Apply(float time, std::span<Pose> poses) const {
    for (auto& line : lines) poses[std::size_t(line.part)][line.change] = line.At(time);
}

const Skeleton::Animation* Skeleton::Find(std::string_view animation) const {
    const auto found = std::ranges::find(_animations, animation, &Animation::name);
    return found == _animations.end() ? nullptr : &*found;
}

void Skeleton::SetMix(std::string_view from, std::string_view to, float seconds) const {
    const auto known = [this](std::string_view name) {
        if (auto* animation = Find(name)) return animation;
        throw std::invalid_argument(key + " has no animation '" + std::string(name) + "'");
    };
    _mixes[{known(from), known(to)}] = seconds;
}

float Skeleton::Mix(const Animation* from, const Animation* to) const {
    const auto own = _mixes.find({from, to});
    return own == _mixes.end() ? _mix : own->second;
}

}  // namespace engine
