// What only those who publish the game can know: "Dador/Settings/PublisherSettings.json". The legal pages and the contact mail
// speak of it.
#pragma once

#include <string>

#include "game/framework/core/SettingsBase.h"

namespace Taplo {

struct PublisherSettings : SettingsBase {
    std::string company, address, country, registrationNumber, vatNumber;
    std::string targetEmail, defaultSubject;  // of players' mails
    std::string serverRetention;              // how long servers keep what they know of an unused installation: "180 days"
    std::string privacyDate, termsDate;       // of the last change

    // Calls fields(name, value) for each.
    static void Visit(auto& settings, auto&& fields) {
        fields("company", settings.company);
        fields("address", settings.address);
        fields("country", settings.country);
        fields("registrationNumber", settings.registrationNumber);
        fields("vatNumber", settings.vatNumber);
        fields("targetEmail", settings.targetEmail);
        fields("defaultSubject", settings.defaultSubject);
        fields("serverRetention", settings.serverRetention);
        fields("privacyDate", settings.privacyDate);
        fields("termsDate", settings.termsDate);
    }
};

}  // namespace Taplo
