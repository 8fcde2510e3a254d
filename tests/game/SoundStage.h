// The sound services without a loudspeaker. A clip is written as its length in seconds and the time that it takes to load.
#pragma once

#include <fstream>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/framework/core/Settings.h"
#include "game/ui/Dador.h"
#include "tests/game/FrameworkStage.h"
#include "tests/game/HeardSounds.h"

struct SoundStage : FrameworkStage {
    SoundStage() {
        Taplo::RegisterFrameworkAssets(assets);
        assets.Register<engine::AudioClip>({".clip", [this](std::string key, std::string file) { return Load(key, file); }, {}});
        Taplo::Dador::Initialize();
    }
    ~SoundStage() { Taplo::Dador::Shutdown(); }

    void WriteClip(const std::string& key, float seconds, float loading = 0) const {
        folder.Write("assets/" + key + ".clip", std::to_string(seconds) + " " + std::to_string(loading));
    }
    std::vector<engine::AudioSource*> Sources() { return SoundSources(scene); }
    std::string Heard() { return HeardSounds(scene); }

    engine::Tweens tweens;
    std::vector<std::string> loads;

private:
    engine::Task<std::shared_ptr<engine::Asset>> Load(std::string key, std::string file) {
        loads.push_back(key);
        return Read(std::move(file));
    }
    static engine::Task<std::shared_ptr<engine::Asset>> Read(std::string file) {
        auto clip = std::make_shared<engine::AudioClip>();
        float loading = 0;
        std::ifstream(file) >> clip->seconds >> loading;
        if (loading > 0) co_await engine::Delay(loading);
        co_return clip;
    }
};
