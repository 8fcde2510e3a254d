#include "game/data/RestoredSaves.h"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <system_error>

#include <fmt/format.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/files/Preferences.h"
#include "game/data/DataBase.h"
#include "game/framework/util/CryptoUtil.h"

namespace Taplo {

namespace {

using Files = std::map<std::string, std::string>;

bool IsRecord(const std::string& text) { return engine::Json::parse(text, nullptr, false).is_object(); }

// Half of a copy is no record any more, and neither is one with another key.
std::optional<std::string> Open(const std::string& text, const std::string& key) {
    try {
        if (const std::string record = CryptoUtil::AesDecrypt(text, key); IsRecord(record)) return record;
    } catch (const std::exception&) {
    }
    return std::nullopt;
}

// Each restored file as it is to be saved. Those of another device have its key, and get ours.
Files Whole(const Files& restored, const std::string& key) {
    const auto theirs = restored.find(DataBase::kKeyFile);
    Files whole;
    for (auto& [file, text] : restored) {
        if (file == DataBase::kKeyFile) continue;
        auto record = Open(text, key);
        if (!record && theirs != restored.end()) record = Open(text, theirs->second);
        if (record)
            whole[file] = CryptoUtil::AesEncrypt(*record, key);
        else if (IsRecord(text))
            whole[file] = text;
        else
            engine::LogWarning("{} was restored, but is damaged", file);
    }
    return whole;
}

// What has to go: ours where theirs is whole, else theirs.
void SetAside(engine::Store& store, const Files& restored, const Files& whole) {
    std::string folder;
    for (int number = 1; folder.empty() || std::filesystem::exists(folder); ++number)
        folder = fmt::format("{}/.replaced/{}/", store.Folder(), number);
    for (auto& [file, text] : restored)
        if (const auto ours = store.Read(file)) engine::Disk().Write(folder + file, whole.contains(file) ? *ours : text);
}

}  // namespace

void TakeOverRestoredSaves() {
    auto& store = engine::The<engine::Store>();
    Files restored = store.Restored();
    if (restored.empty() || store.IsOpenElsewhere()) return;
    if (const auto key = restored.find(DataBase::kKeyFile); key != restored.end() && !store.Read(key->first))
        store.Put(key->first, key->second);
    const Files whole = Whole(restored, store.Read(DataBase::kKeyFile).value_or(""));
    try {
        SetAside(store, restored, whole);
    } catch (const std::system_error& refusal) {
        engine::LogWarning("restored files have to wait: {}", refusal.what());
        return;
    }
    for (auto& [file, text] : restored) {
        const auto taken = whole.find(file);
        if (const auto content = taken == whole.end() ? store.Read(file) : taken->second) store.Put(file, *content);
    }
    engine::The<engine::Preferences>().Load();
}

}  // namespace Taplo
