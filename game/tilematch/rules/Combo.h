// Triples one after the other, what they score and what the game says to them.
#pragma once

#include <string_view>

namespace Taplo {

// Two picks and the third that completes them are a clean triple; a third pick without one ends the combo.
class Combo {
public:
    int Count() const { return _misses < kMissesToEnd ? _triples : 0; }

    void Miss() { ++_misses; }
    int Match();  // the points for the triple
    // The newest pick was undone: it no longer counts as a miss.
    void ForgetMiss() { _misses -= _misses > 0; }

    bool operator==(const Combo&) const = default;

private:
    static constexpr int kMissesToEnd = 3;
    int _triples = 0, _misses = 0;  // the picks since the last triple
};

// What is shown and heard when a combo has grown so far; mostly nothing, so that praise means something.
struct ComboWord {
    std::string_view animation, sound;

    static ComboWord Of(int combo);
};

}  // namespace Taplo
