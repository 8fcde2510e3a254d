#include "game/framework/core/AssetCheck.h"

#include <utility>

namespace Taplo {

namespace {

std::vector<AssetCheck>& Checks() {
    static std::vector<AssetCheck> checks;
    return checks;
}

}  // namespace

AssetCheck::AssetCheck(std::string subject, std::function<void(AssetReport&)> run)
    : subject(std::move(subject)), run(std::move(run)) {
    Checks().push_back(*this);
}

const std::vector<AssetCheck>& AssetCheck::All() { return Checks(); }

}  // namespace Taplo
