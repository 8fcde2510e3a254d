// The device's vibration, in three strengths. Devices without one write down what they would have done.
#pragma once

#include <memory>

#include "engine/core/Service.h"

namespace engine {

enum class Impact { Light, Medium, Heavy };

class Haptics : public Service<Haptics> {
public:
    virtual ~Haptics() = default;
    virtual void Play(Impact impact) = 0;
};

std::unique_ptr<Haptics> MakeHaptics();

}  // namespace engine
