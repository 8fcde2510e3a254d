#include "game/platform/ContactMail.h"

#include <cctype>

#include <fmt/format.h>

#include "game/data/RegionLocaleMgr.h"
#include "game/framework/core/Dador.h"
#include "game/framework/core/LoadHooks.h"
#include "game/framework/util/JsonFields.h"

namespace Taplo {

static void Read(JsonFields& from, ContactSettings& to) {
    from("targetEmail", to.targetEmail)("defaultSubject", to.defaultSubject);
}

static const LoadHook hook(LoadMoment::BeforeFirstScene, [] { RegisterSettings<ContactSettings, &Read>(The<engine::Assets>()); });

static std::string Escaped(std::string_view text) {
    std::string escaped;
    for (const unsigned char letter : text)
        escaped += std::isalnum(letter) || letter == '@' || letter == '.' || letter == '-' ? std::string(1, char(letter))
                                                                                           : fmt::format("%{:02X}", letter);
    return escaped;
}

std::string ContactMail::Address(const ContactSettings& settings) {
    constexpr std::string_view kBody =
        "Hello！\n    Your Game Information：\n\n\n\n\n\n   \n---------------------\n"
        "The following information is important and should not be deleted：\n  Game Name： Plumora\n  Country:";
    const std::string to = Escaped(settings.targetEmail);
    return fmt::format("mailto:{0}?subject={1}&cc={0}&bcc={0}&body={2}", to, Escaped(settings.defaultSubject),
                       Escaped(fmt::format("{}{}\n", kBody, RegionLocaleMgr::CountryCode())));
}

}  // namespace Taplo
