// Skeletons and particle effects are checked with every build of the assets, also those that no page shows yet.
#include "engine/anim/ParticleEffect.h"
#include "engine/anim/Skeleton.h"
#include "game/framework/core/AssetCheck.h"

namespace Taplo {

namespace {

template <class T>
void CheckAll(AssetReport& report) {
    auto& assets = engine::The<engine::Assets>();
    for (auto& key : assets.Keys<T>()) {
        report.Count();
        try {
            const auto file = engine::ReadPictureFile<T>(key);
            for (auto& atlas : file->Atlases()) file->Hold(assets.LoadNow<engine::SpriteAtlas>(atlas));
            file->FindPictures();
        } catch (const std::exception& mistake) {
            report.Mistake(mistake.what());
        }
    }
}

const AssetCheck skeletons("skeletons", &CheckAll<engine::Skeleton>);
const AssetCheck particles("particle effects", &CheckAll<engine::ParticleEffect>);

}  // namespace

}  // namespace Taplo
