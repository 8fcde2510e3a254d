#include "game/framework/util/FillText.h"

#include "engine/core/Number.h"

namespace Taplo {

std::string FillTextWith(std::string_view text, std::span<const std::string> values) {
    std::string filled;
    while (!text.empty()) {
        const std::size_t open = text.find('{'), close = text.find('}', open);
        filled += text.substr(0, open);
        if (close == text.npos) {
            if (open != text.npos) filled += text.substr(open);
            break;
        }
        const std::string_view place = text.substr(open, close + 1 - open);  // "{0}"
        std::size_t number = 0;
        if (engine::ReadNumber(place.substr(1, place.size() - 2), number) && number < values.size()) {
            filled += values[number];
            text.remove_prefix(close + 1);
        } else {  // the next place may begin inside
            filled += '{';
            text.remove_prefix(open + 1);
        }
    }
    return filled;
}

}  // namespace Taplo
