// The languages that the game speaks, by the names that language files carry: "SlotsCfg_English".
#pragma once

#include <array>
#include <string_view>

namespace Taplo {

enum class SystemLanguage { English, Hindi, Indonesian, Portuguese, Russian, Spanish };

constexpr std::string_view NameOf(SystemLanguage language) {
    constexpr std::array<std::string_view, 6> names{"English", "Hindi", "Indonesian", "Portuguese", "Russian", "Spanish"};
    return names[std::size_t(language)];
}

}  // namespace Taplo
