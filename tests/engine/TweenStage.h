// What the tests of tweens share: a thing with one number to move, and a log of what was called.
#pragma once

#include <functional>
#include <string>

#include "engine/tween/Tween.h"

struct Slide : engine::Tracked {
    float x = 0;

    engine::Tween To(float end, float seconds) {
        return engine::The<engine::Tweens>().To(*this, Get, Set, {end, 0, 0, 0}, seconds).SetEase(engine::Ease::Linear);
    }
    engine::Tween By(float change, float seconds) {
        return engine::The<engine::Tweens>().By(*this, Get, Set, {change, 0, 0, 0}, seconds).SetEase(engine::Ease::Linear);
    }

    static engine::Vec4 Get(Tracked& target) { return {static_cast<Slide&>(target).x, 0, 0, 0}; }
    static void Set(Tracked& target, engine::Vec4 value) { static_cast<Slide&>(target).x = value.x; }
};

struct TweenStage {
    engine::Tweens tweens;
    std::string log;

    std::function<void()> Note(std::string text) {
        return [this, text] { log += text + " "; };
    }
    void Advance(float seconds) { tweens.Update(seconds, seconds); }
};
