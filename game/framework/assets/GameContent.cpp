#include "game/framework/assets/GameContent.h"

#include "engine/files/Store.h"
#include "engine/net/Http.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/StartUp.h"
#include "game/framework/util/JsonFields.h"

namespace Taplo {

using engine::The;

namespace {

void Read(JsonFields& from, ContentSettings& to) { from("address", to.address)("publicKey", to.publicKey); }

engine::Task<> ConfirmWhenUp(engine::RemoteContent& content) {
    co_await engine::Until([] { return Dador::GetPage("TileMatchGame/UITileGame") != nullptr; });
    co_await content.Confirm();
}

engine::Task<> BringNewContent(engine::RemoteContent& content) {
    while (!The<engine::Http>().IsReachable()) co_await engine::Delay(10);
    const auto changed = co_await content.Check();
    if (changed && !changed->empty() && co_await content.Download())
        engine::LogInfo("{} files of new content count from the next start on", changed->size());
}

const StartUp step(StartStep::Effects, [] {
    auto* content = engine::RemoteContent::Find();
    if (!content || !content->HasServer()) return;
    ConfirmWhenUp(*content).Forget();
    BringNewContent(*content).Forget();
});

}  // namespace

std::unique_ptr<engine::RemoteContent> OpenRemoteContent() {
    auto& assets = The<engine::Assets>();
    RegisterSettings<ContentSettings, &Read>(assets);
    const auto settings = assets.LoadNow<ContentSettings>("Dador/Settings/ContentSettings");
    engine::ContentSource source;
    if (settings) source = {settings->address, settings->publicKey, PLUMORA_VERSION};
    // The store leaves alone what begins with a dot.
    return std::make_unique<engine::RemoteContent>(source, The<engine::Store>().Folder() + "/.downloads/content");
}

}  // namespace Taplo
