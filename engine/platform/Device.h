// What the game asks of the device it runs on.
#pragma once

#include <string>

namespace engine::device {

std::string SaveFolder(const std::string& game);  // created when it is missing
std::string CountryCode();                        // "BR", from the device's language settings; "US" when it has none
std::string Model();
bool HasNetwork();
void OpenAddress(const std::string& url);  // web and mail addresses, in the player's own app
std::string SecureRandomBytes(int count);

}  // namespace engine::device
