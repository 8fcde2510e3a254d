#include "game/debug/Console.h"

#include "engine/assets/Assets.h"
#include "engine/scene/ComponentType.h"
#include "engine/scene/Template.h"
#include "game/debug/FileLogger.h"
#include "game/framework/core/LoadHooks.h"
#include "game/platform/SdkManager.h"

namespace Taplo {

static const auto type =
    engine::Describe<Console>("Console").Field("writesFile", &Console::writesFile).Field("fileName", &Console::fileName);

static const LoadHook hook(LoadMoment::BeforeFirstScene, [] {
    if (SdkManager::IsShowLog)
        engine::The<engine::Assets>().LoadNow<engine::Template>("Debug/Console")->Build().SurviveSceneLoads();
});

void Console::Created() {
    _listener = engine::AddLogListener([this](const engine::LogLine& line) {
        const std::string stamp = FileLogger::TimeStamp();  // "[2026-01-31 12:30:59:0123]"
        const std::lock_guard guard(_lock);
        _new.push_back(std::make_shared<ConsoleLine>(line.level, stamp.substr(12, 8), std::string(line.text)));
    });
    if (writesFile) FileLogger::CreateInstance().StartLogging(fileName);
}

void Console::Update() {
    const std::lock_guard guard(_lock);
    _heard += int(_new.size());
    _lines.insert(_lines.end(), _new.begin(), _new.end());
    _new.clear();
    if (_lines.size() > kMost) _lines.erase(_lines.begin(), _lines.end() - kMost);
}

void Console::OnTeardown() {
    engine::RemoveLogListener(_listener);
    FileLogger::DestroyInstance();
}

}  // namespace Taplo
