// Fills the folder that a web server shows to players' games (see engine/assets/RemoteContent.h). Files are named after their
// content and stay for those who are still fetching an earlier set; the catalogue, which names them, is the last to change.
#include <ctime>
#include <filesystem>

#include <fmt/format.h>

#include "engine/assets/ContentCatalogue.h"
#include "engine/files/Disk.h"
#include "game/app/Game.h"
#include "tools/asset_builder/Files.h"
#include "tools/workbench/Commands.h"

namespace workbench {

namespace fs = std::filesystem;
using engine::ContentCatalogue, engine::ContentFile, engine::ContentKey;

// Made with the first set. Whoever has it can change players' games.
static std::string SecretIn(const fs::path& file) {
    if (!fs::exists(file)) {
        engine::Disk().Write(file, ContentKey::MakeSecret());  // for nobody else to read
        fmt::print("{} is your new secret key. Keep it safe, and never on the web server.\n", file.string());
    }
    return builder::ReadFile(file);
}

int Content(Options options) {
    const fs::path key = options.Text("--key"), target = options.Next("a folder");
    options.End();
    if (key.empty()) throw WrongUse("--key is missing: the file of your secret key, which is made when there is none");
    if (Check(Options({})) != 0) return 1;
    const std::string secret = SecretIn(key), publicKey = ContentKey::PublicOf(secret);

    const fs::path place = target / PLUMORA_VERSION / "catalogue.json", source = Taplo::Game::AssetFolder();
    ContentCatalogue catalogue{PLUMORA_VERSION, std::int64_t(std::time(nullptr)), {}};
    if (fs::exists(place)) {
        const std::string before = builder::ReadFile(place);
        catalogue.version =
            std::max(catalogue.version, ContentCatalogue::Parse(ContentKey::Check(before, publicKey)).version + 1);
    }
    int added = 0;
    for (auto& file : builder::FilesBelow(source)) {
        const std::string name = file.lexically_relative(source).generic_string();
        if (!ContentCatalogue::MayHold(name)) continue;
        const std::string content = builder::ReadFile(file);
        const ContentFile& entry = catalogue.files[name] = ContentFile::Of(content);
        const fs::path copy = target / "files" / entry.sha256;
        if (fs::exists(copy)) continue;
        builder::WriteFile(copy, content);
        ++added;
    }
    const std::string text = catalogue.Text();
    ContentCatalogue::Parse(text);  // as strictly as players' games
    builder::WriteFile(place, ContentKey::Sign(text, secret));
    fmt::print("{}: {} files for version {} of the game, {} of them new. Upload the folder \"files\" first.\n", target.string(),
               catalogue.files.size(), PLUMORA_VERSION, added);
    fmt::print("Builds that take it have this in Dador/Settings/ContentSettings.json: \"publicKey\": \"{}\"\n", publicKey);
    return 0;
}

}  // namespace workbench
