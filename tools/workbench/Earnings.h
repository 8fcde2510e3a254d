// What players earn in a day on average, reckoned from the game's own tables and rules.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/config/Economy.h"
#include "game/minigames/PrizeGame.h"

namespace workbench {

class Earnings {
public:
    Earnings();  // there must be a stage

    // Diamonds, with all other prizes at their worth. The minutes are those on the board: adverts take theirs on top.
    double Of(double minutes, bool withAdverts) const;
    double Of(const Taplo::GameOfChance& game) const;  // what it pays each time
    double Times(std::string_view source, double minutes) const;  // how often such a day brings it, by its name in the text
    double DaysToFirstSet() const { return _free.daysToFirstSet; }
    std::string Text() const;                          // the figures of ECONOMY.md

private:
    struct Source {
        std::string name;
        double worth;                         // diamonds
        std::function<double(double)> times;  // in a day of so many minutes
        bool isAdvert = false;
    };
    struct Fragments {
        double daysToFirstSet, setsADay;
    };
    static Fragments Collect(int spinsADay);
    double Adverts(double minutes) const;

    Taplo::Economy _shop;
    Fragments _free, _withAdverts;
    std::vector<Source> _sources;
};

}  // namespace workbench
