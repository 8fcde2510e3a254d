// Turns assets/, which designers edit, into the folder that the game reads.
#pragma once

#include "tools/asset_builder/Jobs.h"

namespace builder {

// `packages` is where npm put the picture packages.
Report BuildAssets(const fs::path& source, const fs::path& target, const fs::path& packages);

}  // namespace builder
