// What players earn in a day on average, reckoned from the game's own tables and rules.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "game/config/Economy.h"
#include "game/minigames/PrizeGame.h"

namespace workbench {

enum class Adverts { None, OneALevel, All };  // that the player watches

class Earnings {
public:
    Earnings();  // there must be a stage

    // In a day with so many minutes at the game, adverts included. In diamonds, with all other prizes at their worth.
    double Of(double minutes, Adverts adverts) const;
    double UntilFirstSet(double minutes, Adverts adverts) const;  // while the collection pays nothing yet
    double Of(const Taplo::GameOfChance& game) const;             // what it pays each time
    double OfLevel() const;                                       // its triples, its bonus time and the prize for winning it
    double Times(std::string_view source, double minutes, Adverts adverts) const;  // how often, by its name in the text
    double DaysToFirstSet() const { return _free.daysToFirstSet; }
    std::string Text() const;  // the figures of ECONOMY.md

private:
    struct Day {
        double minutes, played;  // the latter without adverts
        Adverts adverts;
    };
    struct Source {
        std::string name;
        double worth;  // diamonds
        std::function<double(const Day&)> times;
        Adverts needed = Adverts::None;

        double TimesOn(const Day& day) const { return needed <= day.adverts ? times(day) : 0; }
    };
    struct Fragments {
        double daysToFirstSet, setsADay;
    };
    static Fragments Collect(int spinsADay);
    static double Triples(const Day& day);
    static double Levels(const Day& day);
    static double BonusTimes(const Day& day);

    void AddGame(const Taplo::GameOfChance& game);
    const Source& Find(std::string_view source) const;
    Day DayOf(double minutes, Adverts adverts) const;
    double Watched(const Day& day) const;  // adverts
    std::string Days() const;
    std::string Sources() const;
    std::string EndlessAdverts() const;

    Taplo::Economy _shop;
    Fragments _free, _withAdverts;
    std::vector<Source> _sources;
};

}  // namespace workbench
