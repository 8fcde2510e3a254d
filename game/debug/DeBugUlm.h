// The testers' list of buttons: any code of a debug build may put its own there, before the list is opened for the first time.
//
//     static const Taplo::LoadHook hook(Taplo::LoadMoment::BeforeFirstScene, [] {
//         DeBugUlm::Debug::AddDebugButtons({{.Label = "Win", .Kind = DeBugUlm::DebugButtonKind::Button, .Action = &Win}});
//     });
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include <fmt/ranges.h>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

namespace DeBugUlm {

class DebugView;
struct DebugButtonEntry;

enum class DebugButtonKind : std::int32_t { Text, Button, Switch };

// What a tap does. It may change the label and the value: the list shows what it leaves.
using DebugButtonAction = std::function<void(DebugButtonEntry&)>;

struct DebugButtonEntry {
    std::string Label;
    std::optional<bool> Value = {};  // of a switch; the action finds it flipped
    DebugButtonKind Kind = DebugButtonKind::Text;
    DebugButtonAction Action = nullptr;
    std::string Extra = {};  // for whoever adds the entry
};

class Debug {
public:
    static inline std::vector<DebugButtonEntry> DebugButtons;
    static inline engine::Ref<DebugView> View;  // none in a game without test mode

    static void CreateDebugView();
    static void AddDebugButtons(const std::vector<DebugButtonEntry>& entries);

    // A line of the log: Print("diamonds", 10000).
    template <class... Values>
    static void Print(const Values&... values) {
        engine::LogInfo("{}", fmt::join(std::make_tuple(values...), " "));
    }
    template <class... Values>
    static void PrintError(const Values&... values) {
        engine::LogError("{}", fmt::join(std::make_tuple(values...), " "));
    }
};

}  // namespace DeBugUlm
