// Digests and ciphers for the saved data and the download cache.
#pragma once

#include <string>
#include <string_view>

namespace Taplo {

struct CryptoUtil {
    static std::string Md5Hex(std::string_view text);  // 32 digits in lower case

    // AES in ECB mode with PKCS#7 padding, as Base64. The key has 16, 24 or 32 bytes. Empty texts stay empty.
    static std::string AesEncrypt(std::string_view plain, std::string_view key);
    // Throws std::invalid_argument for bad Base64 and std::runtime_error for a wrong key.
    static std::string AesDecrypt(std::string_view cipher, std::string_view key);
    // 16 letters and digits from the system's secure source.
    static std::string RandomKey();
};

}  // namespace Taplo
