#include "engine/assets/ContentCatalogue.h"

#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include <openssl/evp.h>

#include "engine/core/Digest.h"
#include "engine/core/Json.h"
#include "engine/platform/Device.h"

namespace engine {

namespace {

constexpr std::string_view kDigits = "0123456789abcdef";
constexpr std::size_t kHashDigits = 64, kSignatureDigits = 128;
constexpr std::string_view kSignatureStart = "// ";
constexpr std::int64_t kLargestFile = 64 << 20, kLargestSet = 512 << 20;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const std::uint8_t* BytesOf(std::string_view text) { return reinterpret_cast<const std::uint8_t*>(text.data()); }

bool IsHex(std::string_view text, std::size_t length) {
    return text.size() == length && text.find_first_not_of(kDigits) == std::string_view::npos;
}

std::string FromHex(std::string_view hex, std::size_t length) {
    if (!IsHex(hex, length)) throw std::runtime_error("a key or signature is no good");
    std::string bytes;
    for (; !hex.empty(); hex.remove_prefix(2)) bytes += char(kDigits.find(hex[0]) << 4 | kDigits.find(hex[1]));
    return bytes;
}

Key SecretKey(std::string_view secret) {
    const std::string bytes = FromHex(secret, kHashDigits);
    return {EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, BytesOf(bytes), bytes.size()), &EVP_PKEY_free};
}

}  // namespace

ContentFile ContentFile::Of(std::string_view content) { return {std::int64_t(content.size()), Sha256(content)}; }

bool ContentCatalogue::MayHold(std::string_view name) {
    static constexpr std::string_view kKinds[]{".atlas", ".png",      ".page",      ".map", ".table",
                                               ".texts", ".skeleton", ".particles", ".ogg", ".styles"};
    const std::string path = "/" + std::string(name);
    return path.find("/.") == path.npos && path.find("//") == path.npos && !name.starts_with("Debug/") &&
           std::ranges::any_of(kKinds, [&](auto kind) { return name.ends_with(kind); });
}

std::string ContentCatalogue::Text() const {
    Json all = {{"game", game}, {"version", version}, {"files", Json::object()}};
    for (auto& [name, file] : files) all["files"][name] = {{"size", file.size}, {"sha256", file.sha256}};
    return all.dump(4) + "\n";
}

ContentCatalogue ContentCatalogue::Parse(std::string_view text) {
    const Json all = Json::parse(text);
    ContentCatalogue catalogue{all.at("game"), all.at("version").get<std::int64_t>(), {}};
    std::int64_t whole = 0;
    for (auto& [name, entry] : all.at("files").items()) {
        const ContentFile file{entry.at("size").get<std::int64_t>(), entry.at("sha256")};
        if (!MayHold(name)) throw std::runtime_error("no content may be called '" + name + "'");
        if (!IsHex(file.sha256, kHashDigits)) throw std::runtime_error(name + " has no checksum");
        if (file.size < 1 || file.size > kLargestFile || (whole += file.size) > kLargestSet)
            throw std::runtime_error(name + " is empty or too large");
        catalogue.files[name] = file;
    }
    return catalogue;
}

std::string ContentKey::MakeSecret() { return ToHex(device::SecureRandomBytes(kHashDigits / 2)); }

std::string ContentKey::PublicOf(std::string_view secret) {
    std::string bytes(kHashDigits / 2, '\0');
    std::size_t size = bytes.size();
    EVP_PKEY_get_raw_public_key(SecretKey(secret).get(), reinterpret_cast<std::uint8_t*>(bytes.data()), &size);
    return ToHex(bytes);
}

std::string ContentKey::Sign(std::string_view text, std::string_view secret) {
    const Key key = SecretKey(secret);
    const Context context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    std::string signature(kSignatureDigits / 2, '\0');
    std::size_t size = signature.size();
    auto* bytes = reinterpret_cast<std::uint8_t*>(signature.data());
    if (EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(context.get(), bytes, &size, BytesOf(text), text.size()) != 1)
        throw std::runtime_error("the catalogue cannot be signed");
    return std::string(kSignatureStart) + ToHex(signature) + "\n" + std::string(text);
}

std::string_view ContentKey::Check(std::string_view text, std::string_view publicKey) {
    const std::size_t end = text.find('\n');
    if (end == text.npos || !text.starts_with(kSignatureStart)) throw std::runtime_error("it is not signed");
    const std::string signature = FromHex(text.substr(kSignatureStart.size(), end - kSignatureStart.size()), kSignatureDigits),
                      bytes = FromHex(publicKey, kHashDigits);
    text.remove_prefix(end + 1);
    const Key key(EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, BytesOf(bytes), bytes.size()), &EVP_PKEY_free);
    const Context context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    if (EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestVerify(context.get(), BytesOf(signature), signature.size(), BytesOf(text), text.size()) != 1)
        throw std::runtime_error("its signature is not ours");
    return text;
}

}  // namespace engine
