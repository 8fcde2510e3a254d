#include "game/platform/ContactMail.h"

#include <fmt/format.h>

#include "game/data/RegionLocaleMgr.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/LoadHooks.h"
#include "game/framework/util/JsonFields.h"
#include "game/framework/util/UrlText.h"

namespace Taplo {

static void Read(JsonFields& from, ContactSettings& to) {
    from("targetEmail", to.targetEmail)("defaultSubject", to.defaultSubject);
}

static const LoadHook hook(LoadMoment::BeforeFirstScene, [] { RegisterSettings<ContactSettings, &Read>(The<engine::Assets>()); });

std::string ContactMail::Address(const ContactSettings& settings) {
    constexpr std::string_view kBody =
        "Hello！\n    Your Game Information：\n\n\n\n\n\n   \n---------------------\n"
        "The following information is important and should not be deleted：\n  Game Name： Plumora\n  Country:";
    const std::string to = UrlEscaped(settings.targetEmail);
    return fmt::format("mailto:{0}?subject={1}&cc={0}&bcc={0}&body={2}", to, UrlEscaped(settings.defaultSubject),
                       UrlEscaped(fmt::format("{}{}\n", kBody, RegionLocaleMgr::CountryCode())));
}

}  // namespace Taplo
