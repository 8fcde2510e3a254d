// Holds the game's time and lowers its music for as long as it lives. Behind the adverts of others a phone sees to that.
#pragma once

namespace Taplo {

class Standstill {
public:
    Standstill();
    ~Standstill();
    Standstill(const Standstill&) = delete;
};

}  // namespace Taplo
