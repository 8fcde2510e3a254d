#include "game/tilematch/rules/Combo.h"

#include <algorithm>
#include <iterator>

namespace Taplo {

int Combo::Match() {
    _triples = Count() + 1;
    _misses = 0;
    return 25 * _triples * (_triples + 1);
}

const ComboWord& ComboWord::Of(int combo) {
    static constexpr ComboWord kWords[] = {
        {},
        {},
        {"Good", "AudioClips/zi/good"},
        {"Great", "AudioClips/zi/great"},
        {"Amazing", "AudioClips/zi/amazing"},
        {"Excellent", "AudioClips/zi/excellent"},
        {"Unbalievable", "AudioClips/zi/unblievable"},
        {"Unbalievable", "AudioClips/zi/unbelievable"},
    };
    return kWords[std::clamp(combo, 0, int(std::size(kWords)) - 1)];
}

}  // namespace Taplo
