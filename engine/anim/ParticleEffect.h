// Many small pictures that fly, fall and fade, as a readable file:
//
//     # Confetti from both sides.
//     Confetti
//       left                 at=-540,0
//         + birth            burst=30 life=1.5..2.5
//         + motion           speed=900..1500 toward=50..75 gravity=1100 drag=1.2 tumble=1..3
//         + look             picture=Effects/paper,Effects/ribbon tint=#ff7a7a,#ffcf56,#9be15a alpha=1,1,0
//       right                ...
//
// a..b stands for a number drawn between the two, a,b,c over life for values that follow each other evenly from birth to
// end. Lengths are units, times seconds, angles degrees (0 to the right, 90 up).
//
// birth    burst=number  rate=number a second  seconds=s (of the rate; without it there is no end)  after=s
//          every=s (all of it again and again)  life=s..s  shape=point|box|ring|line  size=WxH (of the shape)
//          world (what is born stays behind when the element moves)
// motion   speed=a..b  toward=a..b  outward (toward counts from the shape's middle outwards)  gravity=n  drag=n (the part of
//          the speed that is lost in a second)  turn=a..b  spin=a..b  tumble=a..b (turns over so often a second, like paper)
//          sway=a..b (swings from side to side)  ahead (the picture turns to where it flies)
// look     picture=one,of,these  tint=one,of,these  scale=a..b  grow=a,b,c over life  color=a,b,c over life
//          alpha=a,b,c over life  add (shines)
#pragma once

#include "engine/anim/PictureFile.h"

namespace engine {

struct Range {
    float low = 0, high = 0;
    float Draw() const;
};

// Values that follow each other evenly from the beginning of a life to its end.
template <class T>
struct OverLife {
    std::vector<T> stops;
    T At(float part, T otherwise) const {
        if (stops.empty()) return otherwise;
        const float place = std::clamp(part, 0.0f, 1.0f) * float(stops.size() - 1);
        const std::size_t before = std::size_t(place), after = std::min(before + 1, stops.size() - 1);
        return Lerp(stops[before], stops[after], place - float(before));
    }
};

struct Emitter {
    enum class Shape { Point, Box, Ring, Line };

    std::string name;
    Vec2 at;
    // birth
    float burst = 0, rate = 0, seconds = 0, after = 0, every = 0;
    Range life{1, 1};
    Shape shape = Shape::Point;
    Vec2 size;
    bool staysBehind = false;
    // motion
    Range speed, toward{0, 360}, turn, spin, tumble, sway;
    float gravity = 0, drag = 0;
    bool isOutward = false, looksAhead = false;
    // look
    std::vector<int> pictures;
    std::vector<Color> tints;
    Range scale{1, 1};
    OverLife<float> grow, alpha;
    OverLife<Color> color;
    bool shines = false;

    double BornUntil(double time) const;  // how many, since its beginning
    bool IsEndless() const { return every > 0 || (rate > 0 && seconds <= 0); }
    double MostAtOnce() const;
};

class ParticleEffect : public PictureFile {
public:
    static constexpr auto kExtension = ".particles";
    // Throws FileMistake, with all mistakes of the file.
    static std::shared_ptr<ParticleEffect> Parse(std::string_view text, const std::string& file);

    std::vector<Emitter> emitters;
};

inline void ReadValue(const Attribute& from, AssetPtr<ParticleEffect>& into) { ReadPictureFileName(from, into); }
template <>
inline constexpr auto kAtlasesOf<AssetPtr<ParticleEffect>> = &AtlasesOfPictureFile<ParticleEffect>;

}  // namespace engine
