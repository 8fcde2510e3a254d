// Base of the saved records: one object, one file, JSON that is encrypted when the settings say so.
//
//     class GachaData : public DataBase {
//     public:
//         static std::unique_ptr<GachaData> CreateInstance() { return LoadOrCreate<GachaData>(); }
//         void Init();                     // the first-run state, with Version 1; ends with Save
//         int Version() const { return _version; }
//         std::string DataPath() const override { return "NiuDanData"; }
//     private:
//         void Fields(SavedFields& fields) override { fields("_version", _version)("_count", _count); }
//         int _version = 0, _count = 0;
//     };
//
// A feature loads its record once and keeps it. Moments are 64-bit numbers.
#pragma once

#include <memory>
#include <string>

#include "engine/files/Store.h"
#include "game/framework/core/Settings.h"
#include "game/framework/util/SavedFields.h"

namespace Taplo {

class DataBase : public engine::Saved {
public:
    static const DataSettings& Settings() { return SettingsBase::GetSettingsOrDefaults<DataSettings>(); }

    virtual std::string DataPath() const;  // the file's name: that of the class, unless the class says another
    std::string DirectoryPath() const;
    std::string FilePath() const;

    // Takes over what was last saved. A file that cannot be read is kept under another name, and the record as it is.
    void LoadData();
    // At the end of the frame, together with everything else that the frame has changed.
    void Save() { engine::The<engine::Store>().Mark(*this); }
    std::string ToSaveText() const;

    // What was saved, or a new record in its first-run state when there is nothing usable.
    template <class T>
    static std::unique_ptr<T> LoadOrCreate() {
        auto data = std::make_unique<T>();
        data->LoadData();
        if (data->Version() == 0) {
            data = std::make_unique<T>();
            data->Init();
        }
        inUse<T> = data.get();
        return data;
    }
    // The one that its feature has loaded, for others who add to it. Null before and after that.
    template <class T>
    static T* InUse() {
        return inUse<T>.Get();
    }

    std::string SaveFile() const final;
    std::string SaveText() const final { return ToSaveText(); }

protected:
    virtual void OnLoaded() {}  // the end of every LoadData, also when there was nothing to read

private:
    friend SavedFields;
    virtual void Fields(SavedFields& fields) = 0;  // which fields are saved, and under which keys
    const std::string& Key() const;

    template <class T>
    static inline engine::Ref<T> inUse;

    const DataSettings _settings = Settings();  // kept here, so that saving reads no other file
    mutable std::string _key;
};

}  // namespace Taplo
