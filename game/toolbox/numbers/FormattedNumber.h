// A large number as it is shown, its scale apart from the digits so that it can have a style of its own.
#pragma once

#include <string>

namespace Taplo {

struct FormattedNumber {
    double number = 0;
    std::string formattedNumber;  // "123.45"
    std::string scale;            // "K"; empty when the digits say it all
};

}  // namespace Taplo
