#include "game/app/UserVersionInfo.h"

#include "game/framework/core/StartUp.h"
#include "game/framework/util/PrefsUtil.h"

namespace Taplo {

static const StartUp step(StartStep::UserVersion, [] { UserVersionInfo::CreateInstance(); });

UserVersionInfo& UserVersionInfo::CreateInstance() {
    static UserVersionInfo info;
    if (info._initialised == 0) info.Init();
    return info;
}

void UserVersionInfo::Init() {
    _initialised = 1;
    _storedVersion = _version = PrefsUtil::GetInt("taploSysVersionUser", 0);
}

}  // namespace Taplo
