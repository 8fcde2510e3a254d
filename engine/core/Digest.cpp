#include "engine/core/Digest.h"

#include <cstdint>
#include <stdexcept>

#include <openssl/evp.h>

namespace engine {

std::string ToHex(std::string_view bytes) {
    constexpr char kDigits[] = "0123456789abcdef";
    std::string hex;
    for (const char c : bytes) hex += {kDigits[std::uint8_t(c) >> 4], kDigits[c & 15]};
    return hex;
}

static std::string Digest(std::string_view content, const EVP_MD* kind) {
    std::string digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    if (EVP_Digest(content.data(), content.size(), reinterpret_cast<std::uint8_t*>(digest.data()), &size, kind, nullptr) != 1)
        throw std::runtime_error("the digest is not available");
    return ToHex(std::string_view(digest).substr(0, size));
}

std::string Sha256(std::string_view content) { return Digest(content, EVP_sha256()); }

std::string Md5(std::string_view content) { return Digest(content, EVP_md5()); }

}  // namespace engine
