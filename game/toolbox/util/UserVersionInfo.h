// Which version of the game the player began with.
#pragma once

#include <cstdint>

namespace Taplo {

class UserVersionInfo {
public:
    static UserVersionInfo& CreateInstance();  // made and initialised on first use

private:
    void Init();

    std::int32_t _initialised = 0, _storedVersion = 0, _version = 0;
};

}  // namespace Taplo
