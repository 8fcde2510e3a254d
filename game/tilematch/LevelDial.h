// The dial of the page that a won level brings, without its picture: a pointer swings over four fields, and each pays another
// multiple. The larger it is, the faster the pointer.
#pragma once

#include <array>

namespace Taplo {

class LevelDial {
public:
    struct Field {
        float from, to;  // degrees, counted from upright to the left
        int factor;
        float speed;  // of the pointer, in degrees a step
    };
    static constexpr std::array<Field, 4> kFields{
        {{12.5f, 95, 3, 3}, {-43.3f, 12.5f, 5, 5}, {-74.2f, -43.3f, 7, 6}, {-95, -74.2f, 10, 7}}};
    static constexpr int kStepsASecond = 60;

    explicit LevelDial(float angle = 0) : _angle(angle) {}

    void Step();
    float Angle() const { return _angle; }
    const Field& Pointed() const;

private:
    float _angle;
    float _speed = 1;
    bool _isGrowing = true;
};

}  // namespace Taplo
