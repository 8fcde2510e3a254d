#include "engine/anim/ParticleEffect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <fmt/format.h>

#include "engine/core/Random.h"
#include "engine/scene/TemplateText.h"

namespace engine {

template <>
const EnumNames<Emitter::Shape>& NamesOf<Emitter::Shape>() {
    static const EnumNames<Emitter::Shape> names{{"point", Emitter::Shape::Point},
                                                 {"box", Emitter::Shape::Box},
                                                 {"ring", Emitter::Shape::Ring},
                                                 {"line", Emitter::Shape::Line}};
    return names;
}

float Range::Draw() const { return low == high ? low : The<Random>().Between(low, high); }

double Emitter::BornUntil(double time) const {
    time -= after;
    if (time < 0) return 0;
    const double round = every > 0 ? std::floor(time / every) : 0;
    const double within = time - round * every;
    const double active = seconds > 0 ? std::min<double>(within, seconds) : within;
    const double activeBefore = round * (seconds > 0 ? std::min(seconds, every) : every);
    return burst * (round + 1) + rate * (activeBefore + active);
}

double Emitter::MostAtOnce() const {
    constexpr float kFrame = 1 / 30.0f;  // however short a life, it lasts until the next one
    const double longest = std::max({life.low, life.high, kFrame});
    const double bursts = every > 0 ? std::ceil(longest / every) + 1 : 1;
    const double time = seconds > 0 && every <= 0 ? std::min<double>(longest, seconds) : longest;
    return std::ceil(burst * bursts + rate * time);
}

static Attribute Part(const Attribute& from, std::string_view value) {
    Attribute part = from;
    part.value = value;
    return part;
}

static void ReadValue(const Attribute& from, Range& into) {
    const auto dots = from.value.find("..");
    ReadValue(Part(from, std::string_view(from.value).substr(0, dots)), into.low);
    into.high = into.low;
    if (dots != std::string::npos) ReadValue(Part(from, std::string_view(from.value).substr(dots + 2)), into.high);
}

template <class T>
static void ReadValue(const Attribute& from, std::vector<T>& into) {
    std::vector<std::string> parts;
    ReadValue(from, parts);
    into.clear();
    for (auto& part : parts) ReadValue(Part(from, part), into.emplace_back());
}

template <class T>
static void ReadValue(const Attribute& from, OverLife<T>& into) {
    ReadValue(from, into.stops);
}

namespace {

constexpr int kMostAtOnce = 2000;

template <auto Member>
void Read(const Attribute& from, Emitter& emitter) {
    ReadValue(from, emitter.*Member);
}

struct Key {
    std::string_view group, name;
    void (*read)(const Attribute& from, Emitter& emitter);
};
constexpr Key kKeys[] = {
    {"birth", "burst", Read<&Emitter::burst>},       {"birth", "rate", Read<&Emitter::rate>},
    {"birth", "seconds", Read<&Emitter::seconds>},   {"birth", "after", Read<&Emitter::after>},
    {"birth", "every", Read<&Emitter::every>},       {"birth", "life", Read<&Emitter::life>},
    {"birth", "shape", Read<&Emitter::shape>},       {"birth", "size", Read<&Emitter::size>},
    {"birth", "world", Read<&Emitter::staysBehind>}, {"motion", "speed", Read<&Emitter::speed>},
    {"motion", "toward", Read<&Emitter::toward>},    {"motion", "outward", Read<&Emitter::isOutward>},
    {"motion", "gravity", Read<&Emitter::gravity>},  {"motion", "drag", Read<&Emitter::drag>},
    {"motion", "turn", Read<&Emitter::turn>},        {"motion", "spin", Read<&Emitter::spin>},
    {"motion", "tumble", Read<&Emitter::tumble>},    {"motion", "sway", Read<&Emitter::sway>},
    {"motion", "ahead", Read<&Emitter::looksAhead>}, {"look", "picture", nullptr},  // belongs to the whole effect
    {"look", "tint", Read<&Emitter::tints>},         {"look", "scale", Read<&Emitter::scale>},
    {"look", "grow", Read<&Emitter::grow>},          {"look", "color", Read<&Emitter::color>},
    {"look", "alpha", Read<&Emitter::alpha>},        {"look", "add", Read<&Emitter::shines>},
};

void ReadKey(const Attribute& from, std::string_view group, Emitter& emitter, ParticleEffect& effect) {
    const auto key = std::ranges::find_if(kKeys, [&](auto& key) { return key.group == group && key.name == from.key; });
    if (key == std::end(kKeys)) {
        std::string known;
        for (auto& other : kKeys)
            if (other.group == group) known += (known.empty() ? "" : ", ") + std::string(other.name);
        from.Fail(known.empty() ? "stands in a line that begins with + birth, + motion or + look" : "is none of: " + known);
    }
    if (key->read) return key->read(from, emitter);
    std::vector<std::string> names;
    ReadValue(from, names);
    for (auto& name : names) emitter.pictures.push_back(effect.AddPicture(Part(from, name)));
}

}  // namespace

std::shared_ptr<ParticleEffect> ParticleEffect::Parse(std::string_view text, const std::string& file) {
    auto made = std::make_shared<ParticleEffect>();
    const auto root = ReadElements(text, file, {});
    Mistakes mistakes;
    for (auto& from : root.placement) mistakes.Try([&] { from.Fail("belongs to what stands below '" + root.name + "'"); });
    if (root.children.empty()) throw FileMistake(file, root.line, "'" + root.name + "' has nothing below it that flies");
    double atOnce = 0;
    for (auto& element : root.children) {
        Emitter emitter;
        emitter.name = element.name;
        for (auto& from : element.placement)
            mistakes.Try([&] { from.key == "at" ? ReadValue(from, emitter.at) : from.Fail("only at= stands here"); });
        for (auto& line : element.components)
            for (auto& from : line.attributes) mistakes.Try([&] { ReadKey(from, line.type, emitter, *made); });
        mistakes.Try([&] {
            if (emitter.pictures.empty()) throw FileMistake(file, element.line, "'" + element.name + "' has no picture");
            if (emitter.burst < 0 || emitter.rate < 0 || emitter.burst + emitter.rate <= 0)
                throw FileMistake(file, element.line, "'" + element.name + "' needs a burst or a rate");
            if (std::min(emitter.life.low, emitter.life.high) <= 0)
                throw FileMistake(file, element.line, "'" + element.name + "' lives no time");
            if (!((atOnce += emitter.MostAtOnce()) <= kMostAtOnce))
                throw FileMistake(file, element.line,
                                  fmt::format("with '{}' there are more than {} particles at once, which no phone draws in time",
                                              element.name, kMostAtOnce));
        });
        made->emitters.push_back(std::move(emitter));
    }
    mistakes.ThrowIfAny();
    return made;
}

}  // namespace engine
