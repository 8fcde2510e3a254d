// What a tester's report must say about the device.
#pragma once

#include <string>

namespace Taplo {

std::string DeviceLine();  // system, processor, memory and graphics
// To register a test device with the advert service. It tells neither the device's own name for itself nor the player's account.
std::string DeviceIdentifier();

}  // namespace Taplo
