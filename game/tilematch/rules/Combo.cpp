#include "game/tilematch/rules/Combo.h"

namespace Taplo {

int Combo::Match() {
    _triples = Count() + 1;
    _misses = 0;
    return 25 * _triples * (_triples + 1);
}

ComboWord ComboWord::Of(int combo) {
    switch (combo) {
        case 2:
            return {"Good", "AudioClips/zi/good"};
        case 4:
            return {"Great", "AudioClips/zi/great"};
        case 7:
            return {"Amazing", "AudioClips/zi/amazing"};
        case 11:
            return {"Excellent", "AudioClips/zi/excellent"};
        case 16:
            return {"Unbalievable", "AudioClips/zi/unbelievable"};
        default:
            return {};
    }
}

}  // namespace Taplo
