// Reads texts that the holder of a private RSA key has signed.
#pragma once

#include <string>
#include <string_view>

namespace Taplo {

class RsaTextDecoder {
public:
    // The public key of 1024 bits: a header of 20 bytes with the exponent in bytes 16 to 18, then the 128 bytes of the
    // modulus, both with the lowest byte first. Throws std::invalid_argument for another length.
    explicit RsaTextDecoder(std::string_view publicKey);

    // Blocks of 128 bytes. With trim the text's last 6 characters are left out.
    // Throws std::invalid_argument when the bytes were not made with the matching key.
    std::string Decode(std::string_view bytes, bool trim) const;

private:
    std::string DecodeBlock(std::string_view block) const;

    std::string _exponent, _modulus;  // the highest byte first
};

}  // namespace Taplo
