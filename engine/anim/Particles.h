// Lets particles fly around the middle of its object's rectangle. They begin anew each time the object becomes active.
//
//     + Particles   effect=Common/Confetti
#pragma once

#include "engine/anim/ParticleEffect.h"
#include "engine/draw/Graphic.h"

namespace engine {

class Particles : public Graphic {
public:
    Particles() { isTouchable = false; }

    void SetEffect(AssetPtr<ParticleEffect> effect);
    void Play();             // from the beginning
    void Stop();             // nothing more is born; what flies goes on to its end
    void Resume();           // after Stop
    bool IsPlaying() const;  // something flies or is still to come
    int Count() const;       // that fly at the moment

    void Enabled() override { Play(); }
    void LateUpdate() override;  // after everything that may move the object
    void Paint(Painter& painter, const Color& tint) override;
    Box WorldBounds() const override;

private:
    struct Particle {
        Vec2 at, speed;
        float age, life;
        float turn, spin, tumble, sway, scale;
        float phase;  // sets it apart from the others that tumble and sway
        Color tint;
        const Sprite* picture;
    };
    struct Source {
        std::vector<Particle> flying;
        double born = 0;
    };
    void GiveBirth(const Emitter& emitter, Source& source, float part);
    Placement Frame(const Emitter& emitter) const;  // what its particles' places count from

    AssetPtr<ParticleEffect> _effect;
    std::vector<Source> _sources;
    double _time = 0;
    Placement _before;  // where it was in the last frame
    bool _isFirst = true;
    bool _isStopped = false;
    Box _reach;  // world
};

}  // namespace engine
