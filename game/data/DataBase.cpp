#include "game/data/DataBase.h"

#include <exception>

#include "engine/core/Log.h"
#include "engine/core/TypeName.h"
#include "game/framework/util/CryptoUtil.h"

namespace Taplo {

namespace {

bool IsKey(std::string_view text) { return text.size() == 16 || text.size() == 24 || text.size() == 32; }

// The first key that was used stays beside the saves, so that a later build, whatever key it brings, can read them.
std::string SaveKey(const DataSettings& settings) {
    constexpr const char* kKeyFile = "save.key";
    engine::Store& store = engine::The<engine::Store>();
    if (auto key = store.Read(kKeyFile); key && IsKey(*key)) return *key;
    std::string key = settings.aesCryptKey;
    if (!IsKey(key)) {
        if (!key.empty()) engine::LogError("aesCryptKey needs 16, 24 or 32 letters: a new key is made");
        key = CryptoUtil::RandomKey();
    }
    store.SetAside(kKeyFile);  // it may still open what it closed
    store.Put(kKeyFile, key);
    return key;
}

}  // namespace

std::string DataBase::DataPath() const { return engine::ShortTypeName(typeid(*this)); }

std::string DataBase::DirectoryPath() const { return engine::The<engine::Store>().Folder() + "/" + _settings.dataRootPath; }

std::string DataBase::FilePath() const { return DirectoryPath() + "/" + DataPath(); }

std::string DataBase::SaveFile() const { return _settings.dataRootPath + "/" + DataPath(); }

const std::string& DataBase::Key() const {
    if (_key.empty()) _key = SaveKey(_settings);
    return _key;
}

void DataBase::LoadData() {
    engine::Store& store = engine::The<engine::Store>();
    const std::string file = SaveFile();
    const auto saved = store.Read(file);
    if (!saved) store.Put(file, "");

    std::string text = saved.value_or("");
    if (!text.empty() && _settings.isAesCrypted) {
        try {
            text = CryptoUtil::AesDecrypt(text, Key());
        } catch (const std::exception& failure) {
            engine::LogInfo("cannot be decrypted and is read as it stands: {}", failure.what());
        }
    }
    if (!text.empty()) {
        const std::string before = SavedFields::Write(*this);
        try {
            SavedFields::Read(text, *this);
        } catch (const std::exception& failure) {
            SavedFields::Read(before, *this);
            engine::LogWarning("cannot be read and begins anew: {}", failure.what());
            store.SetAside(file);
        }
    }
    OnLoaded();
}

std::string DataBase::ToSaveText() const {
    const std::string json = SavedFields::Write(const_cast<DataBase&>(*this));  // writing changes no field
    return _settings.isAesCrypted ? CryptoUtil::AesEncrypt(json, Key()) : json;
}

}  // namespace Taplo
