// What the configuration server answers: a few texts by key, for every client and for this version.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace Taplo {

struct ConfigKeyValue {
    std::map<std::string, std::string> default_config, version_config, source_config;
};

class ConfigData {
public:
    // Ready for lookups. Throws std::exception for an answer that is none.
    static ConfigData Parse(const std::string& answer);

    void MergeConfig();  // the version's values take the place of the common ones
    std::optional<std::string> GetValue(std::string_view key) const;

    int code = 0;
    ConfigKeyValue data;

private:
    std::map<std::string, std::string, std::less<>> configDict;
};

}  // namespace Taplo
