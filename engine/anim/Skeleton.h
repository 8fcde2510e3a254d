// Something made of parts that move together, with its animations, as a readable file:
//
//     # Three stars pop in, one after the other.
//     Stars                mix=0.2
//       parts
//         left             picture=Kit/star_big at=-250,-40 turn=14 scale=0.8
//           gleam          picture=Effects/gleam add alpha=0.5
//         middle           picture=Kit/star_big
//         word             text="Great!" size=180 color=#fff3a0 lowerColor=#ff9a1f outlineWidth=12 arc=20
//       show
//         left
//           + 0            scale=0 turn=-60
//           + 0.25         scale=1.2 ease=outQuad
//           + 0.4          scale=1
//         middle           like=left later=0.2
//       idle               seconds=3
//         ...
//
// What follows `parts` are the animations. Parts are drawn from top to bottom; whatever moves, tints or fades a part does
// the same to the parts that stand deeper.
//
// A part:    picture=Atlas/name  at=x,y  turn=degrees  scale=s|x,y  pivot=x,y  tint=colour  alpha=part  add (shines)
//            hidden (shows only in animations that name it)
//            text="..." with the words of a Label for its look, lowerColor= (of the letters' feet), edge=colour with
//            edgeWidth= (a second outline around the first), box=WxH (shrinks to fit) and arc=degrees
// A line with + says how the part is at that second, counted from how it stands at rest:
//            at=x,y  turn=degrees  scale=s|x,y  tint=colour  alpha=part  picture=Atlas/name
//            sweep=part (how much of a text has grown out of the ground, from its start)
//            ease=name (of the way there; inOutSine by itself)
// An animation: seconds=s (longer than its last line)  like=animation (has all of that, too)
// In it:        like=part later=s (moves as that part does, so much later)
// mix=s      the time in which one animation goes over into another
#pragma once

#include <array>
#include <map>
#include <span>

#include "engine/anim/PictureFile.h"
#include "engine/draw/Text.h"
#include "engine/tween/Ease.h"

namespace engine {

class Skeleton : public PictureFile {
public:
    static constexpr auto kExtension = ".skeleton";
    // Throws FileMistake, with all mistakes of the file.
    static std::shared_ptr<Skeleton> Parse(std::string_view text, const std::string& file);

    // What animations change of a part, as four numbers each.
    enum Change : std::uint8_t { At, Turn, Scale, Tint, Alpha, Picture, Sweep, kChanges };
    using Pose = std::array<Vec4, kChanges>;

    struct Part {
        std::string name;
        int parent = -1;  // always an earlier one
        Vec2 at, scale{1, 1}, pivot{0.5f, 0.5f};
        float turn = 0;
        Color tint;
        int picture = -1;
        bool shines = false;
        bool isHidden = false;
        std::string text;
        TextStyle style;
        Color lowerColor;  // of the letters' feet
        Color edge;        // a second outline around the first
        float edgeWidth = 0;
        Vec2 box;
        float arc = 0;

        Pose Rest() const;
    };

    struct Key {
        float time;
        Vec4 value;
        EaseSettings ease;
    };
    struct Line {
        int part;
        Change change;
        std::vector<Key> keys;

        Vec4 At(float time) const;
    };
    struct Animation {
        std::string name;
        float seconds = 0;
        std::vector<Line> lines;

        void Apply(float time, std::span<Pose> poses) const;
    };

    std::span<const Part> Parts() const { return _parts; }
    std::span<const Animation> Animations() const { return _animations; }
    const Animation* Find(std::string_view animation) const;

    // How long one animation takes to go over into the other. Shared by everybody who shows the skeleton, for as long as
    // it is loaded. Throws std::invalid_argument for an animation that it does not have.
    void SetMix(std::string_view from, std::string_view to, float seconds) const;
    float Mix(const Animation* from, const Animation* to) const;

private:
    friend class SkeletonReader;
    std::vector<Part> _parts;
    std::vector<Animation> _animations;
    float _mix = 0;
    mutable std::map<std::pair<const Animation*, const Animation*>, float> _mixes;
};

inline void ReadValue(const Attribute& from, AssetPtr<Skeleton>& into) { ReadPictureFileName(from, into); }
template <>
inline constexpr auto kAtlasesOf<AssetPtr<Skeleton>> = &AtlasesOfPictureFile<Skeleton>;

}  // namespace engine
