#include "game/framework/util/CryptoUtil.h"

#include <cstdint>
#include <memory>
#include <stdexcept>

#include <openssl/evp.h>

#include "engine/core/Digest.h"
#include "engine/platform/Device.h"

namespace Taplo {

namespace {

const std::uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const std::uint8_t*>(text.data()); }
std::uint8_t* BytesOf(std::string& text) { return reinterpret_cast<std::uint8_t*>(text.data()); }

void Check(int result, const char* failure) {
    if (result != 1) throw std::runtime_error(failure);
}

std::string ToBase64(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    text.resize(std::size_t(EVP_EncodeBlock(BytesOf(text), BytesOf(bytes), int(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text) {
    std::string bytes(text.size() / 4 * 3, '\0');
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    const bool isPlain = text.find('=') >= text.size() - padding && text.find_first_of(" \t\r\n") == std::string_view::npos;
    if (text.size() % 4 != 0 || !isPlain || EVP_DecodeBlock(BytesOf(bytes), BytesOf(text), int(text.size())) < 0)
        throw std::invalid_argument("not a Base64 text");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Aes(std::string_view input, std::string_view key, bool encrypts) {
    const EVP_CIPHER* cipher = key.size() == 16   ? EVP_aes_128_ecb()
                               : key.size() == 24 ? EVP_aes_192_ecb()
                               : key.size() == 32 ? EVP_aes_256_ecb()
                                                  : nullptr;
    if (!cipher) throw std::invalid_argument("the key needs 16, 24 or 32 bytes");

    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    std::string output(input.size() + 16, '\0');
    int length = 0, rest = 0;
    Check(EVP_CipherInit_ex(context.get(), cipher, nullptr, BytesOf(key), nullptr, encrypts), "the cipher is not available");
    Check(EVP_CipherUpdate(context.get(), BytesOf(output), &length, BytesOf(input), int(input.size())), "the cipher failed");
    Check(EVP_CipherFinal_ex(context.get(), BytesOf(output) + length, &rest), "the key does not fit");
    output.resize(std::size_t(length + rest));
    return output;
}

}  // namespace

std::string CryptoUtil::Md5Hex(std::string_view text) { return engine::Md5(text); }

std::string CryptoUtil::AesEncrypt(std::string_view plain, std::string_view key) {
    return plain.empty() ? std::string() : ToBase64(Aes(plain, key, true));
}

std::string CryptoUtil::AesDecrypt(std::string_view cipher, std::string_view key) {
    return cipher.empty() ? std::string() : Aes(FromBase64(cipher), key, false);
}

std::string CryptoUtil::RandomKey() {
    constexpr std::string_view characters = "abcdefghijklmnpqrstuvwxyz0123456789ABCDEFGHIJKLMNPQRSTUVWXYZ";  // no o, no O
    std::string key;
    while (key.size() < 16) {
        const auto byte = std::uint8_t(engine::device::SecureRandomBytes(1).front());
        if (byte < 256 / characters.size() * characters.size()) key += characters[byte % characters.size()];
    }
    return key;
}

}  // namespace Taplo
