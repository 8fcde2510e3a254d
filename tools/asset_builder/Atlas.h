// Packs the pictures of one folder below assets/art into few textures: <key>.png, <key>-2.png and so on, with <key>.atlas,
// which says where each of them lies.
#pragma once

#include "tools/asset_builder/Jobs.h"

namespace builder {

// `art` is assets/art, `packages` the folder with the installed picture packages. Throws engine::FileMistake.
Job AtlasJob(const fs::path& art, const std::string& key, const fs::path& packages);

}  // namespace builder
