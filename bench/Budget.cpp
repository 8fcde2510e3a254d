#include "bench/Budget.h"

#include <fmt/format.h>

std::string Budget::Mark(double value) const {
    return fmt::format("{:6.{}f} {}{}", value, digits, unit, value > most ? " !" : "");
}
