// What a set of new content is made of. The web server holds it as a readable text below its signature:
//
//     // 9f2c...
//     {
//         "game": "0.1.0",
//         "version": 1767261600,
//         "files": {"Shop/UIShop.page": {"sha256": "03ba...", "size": 4711}, ...}
//     }
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace engine {

struct ContentFile {
    std::int64_t size = 0;
    std::string sha256;  // 64 digits, which are also its name on the server and on the device

    static ContentFile Of(std::string_view content);
    bool operator==(const ContentFile&) const = default;
};

struct ContentCatalogue {
    std::string game;                          // the version of the build that can read the files
    std::int64_t version = 0;                  // a newer set has a higher one
    std::map<std::string, ContentFile> files;  // by their names in the game's assets

    bool operator==(const ContentCatalogue&) const = default;

    // Pictures, pages, tables, texts, levels and sounds may change without a new build. Whom the game trusts may not, nor may
    // builders' pages reach players.
    static bool MayHold(std::string_view name);

    std::string Text() const;
    // Throws std::exception for anything but a sound one.
    static ContentCatalogue Parse(std::string_view text);
};

// Whoever can write on the web server could else change the game's prices: only what the secret key has signed counts.
// Keys are Ed25519's, 64 digits each.
struct ContentKey {
    static std::string MakeSecret();
    static std::string PublicOf(std::string_view secret);
    static std::string Sign(std::string_view text, std::string_view secret);  // the text below its signature
    // The text without its signature. Throws std::runtime_error when it was not signed, or is another by now.
    static std::string_view Check(std::string_view text, std::string_view publicKey);
};

}  // namespace engine
