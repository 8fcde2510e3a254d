#include "engine/platform/Haptics.h"

#include "engine/core/Log.h"

namespace engine {

namespace {

class LoggedHaptics : public Haptics {
public:
    void Play(Impact impact) override {
        constexpr const char* kNames[]{"light", "medium", "heavy"};
        LogDebug("vibration: {}", kNames[int(impact)]);
    }
};

}  // namespace

std::unique_ptr<Haptics> MakeHaptics() { return std::make_unique<LoggedHaptics>(); }

}  // namespace engine
