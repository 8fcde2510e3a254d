// Lets objects outside the scene take part in its life: each frame, each fixed step, on pause and on quit.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Log.h"
#include "engine/scene/Component.h"
#include "game/framework/singletons/The.h"
#include "game/framework/util/SnapshotList.h"

namespace Taplo {

// Callbacks are added under a key, or get one, and are taken off by it. A key that is taken keeps its first callback.
class UpdataManager : public engine::Component {
public:
    using Callback = engine::Callback<void()>;
    using PauseCallback = engine::Callback<void(bool)>;  // true when the game goes to the background

    static UpdataManager& Instance();  // made on first use, survives scene loads
    static UpdataManager* Find() { return &Instance(); }
    static void OnRuntimeMethodLoad() { Instance(); }

    std::string AddUptataEvent(std::string_view key, Callback callback) { return _updateEvents.Add(key, callback); }
    std::string AddUptataEvent(Callback callback) { return _updateEvents.Add(callback); }
    void RomoveUptataEvent(std::string_view key) { _updateEvents.Remove(key); }

    std::string AddFixedUpdataEvent(std::string_view key, Callback callback) { return _fixedUpdateEvents.Add(key, callback); }
    std::string AddFixedUpdataEvent(Callback callback) { return _fixedUpdateEvents.Add(callback); }
    void RomoveFixedUpdataEvent(std::string_view key) { _fixedUpdateEvents.Remove(key); }

    std::string AddOnApplicationPauseEvent(std::string_view key, PauseCallback callback) {
        return _pauseEvents.Add(key, callback);
    }
    std::string AddOnApplicationPauseEvent(PauseCallback callback) { return _pauseEvents.Add(callback); }
    void RomoveOnApplicationPauseEvent(std::string_view key) { _pauseEvents.Remove(key); }

    std::string AddOnApplicationQuitEvent(std::string_view key, Callback callback) { return _quitEvents.Add(key, callback); }
    std::string AddOnApplicationQuitEvent(Callback callback) { return _quitEvents.Add(callback); }
    void RomoveOnApplicationQuitEvent(std::string_view key) { _quitEvents.Remove(key); }

    void Created() override;
    void Update() override { _updateEvents.CallAll(); }
    void FixedUpdate() override { _fixedUpdateEvents.CallAll(); }

private:
    template <class... Args>
    class Registry {
    public:
        using Callback = engine::Callback<void(Args...)>;

        std::string Add(std::string_view key, Callback callback) {
            if (!Has(key)) _entries.Change().push_back({std::string(key), callback});
            return std::string(key);
        }
        std::string Add(Callback callback) {
            do {
                ++_keyIndex;
            } while (Has(std::to_string(_keyIndex)));
            return Add(std::to_string(_keyIndex), callback);
        }
        void Remove(std::string_view key) {
            std::erase_if(_entries.Change(), [&](const Entry& entry) { return entry.key == key; });
        }
        // One that fails keeps nobody else from being called.
        void CallAll(Args... args) const {
            const auto entries = _entries.Snapshot();
            for (const auto& [key, callback] : *entries) {
                try {
                    if (callback) callback(args...);
                } catch (const std::exception& failure) {
                    engine::LogError("UpdataManager, {}: {}", key, failure.what());
                }
            }
        }

    private:
        struct Entry {
            std::string key;
            Callback callback;
        };
        bool Has(std::string_view key) const {
            for (const auto& entry : _entries.Now())
                if (entry.key == key) return true;
            return false;
        }

        SnapshotList<Entry> _entries;
        int _keyIndex = 0;  // of the last automatic key
    };

    void OnPause(bool isPaused) { _pauseEvents.CallAll(isPaused); }
    void OnQuit() { _quitEvents.CallAll(); }

    Registry<> _updateEvents, _fixedUpdateEvents, _quitEvents;
    Registry<bool> _pauseEvents;
};

}  // namespace Taplo
