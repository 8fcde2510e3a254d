#include "engine/assets/ContentFolder.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>
#include <system_error>
#include <utility>

#include <fmt/format.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

constexpr const char* kPart = ".part";
constexpr const char* kPutOff = "/put-off";
constexpr double kDay = 24 * 60 * 60;

// Empty for whatever else lies there.
std::optional<InstalledSet> SetOf(const std::string& name) {
    InstalledSet set{0, std::nullopt};
    const char* const end = name.data() + name.size();
    const char* dot = std::from_chars(name.data(), end, set.version).ptr;
    if (dot != end) std::from_chars(dot + 1, end, set.starts.emplace());
    return set.version >= 0 && set.starts.value_or(0) >= 0 && set.Name() == name ? std::optional(set) : std::nullopt;
}

}  // namespace

std::string InstalledSet::Name() const { return starts ? fmt::format("{}.{}", version, *starts) : fmt::format("{}", version); }

ContentFolder::ContentFolder(const std::string& folder, std::string game, std::string publicKey, std::shared_ptr<Disk> disk)
    : _others(folder),
      _folder(folder + "/" + game),
      _sets(_folder + "/sets/"),
      _files(_folder + "/files/"),
      _game(std::move(game)),
      _publicKey(std::move(publicKey)),
      _disk(std::move(disk)) {}

void ContentFolder::CleanUp() const {
    for (const std::string& place : {_others, _folder, _folder + "/sets", _folder + "/files"})
        if (fs::is_symlink(place)) fs::remove(place);
    std::error_code refusal;  // then they stay
    std::vector<fs::path> others;
    for (fs::directory_iterator entry(_others, refusal), end; entry != end; entry.increment(refusal))
        if (entry->path() != _folder) others.push_back(entry->path());
    for (auto& other : others) fs::remove_all(other, refusal);
}

// --- Sets ---

std::vector<InstalledSet> ContentFolder::Sets() const {
    std::vector<InstalledSet> sets;
    for (auto& name : _disk->Files(_sets))
        if (const auto set = SetOf(name)) sets.push_back(*set);
    std::ranges::sort(sets, std::greater(), &InstalledSet::version);
    return sets;
}

ContentCatalogue ContentFolder::Read(const InstalledSet& set, std::string_view text) const {
    const std::string_view names = text.substr(0, text.find('\n'));
    if (names.size() == text.size()) throw std::runtime_error("it is cut off");
    const auto all = ContentCatalogue::Parse(ContentKey::Check(text.substr(names.size() + 1), _publicKey));
    if (all.game != _game || all.version != set.version) throw std::runtime_error("it is another one");
    ContentCatalogue changed{all.game, all.version, {}};
    for (const std::string name : Json::parse(names)) changed.files[name] = all.files.at(name);
    return changed;
}

ContentCatalogue ContentFolder::Open(const InstalledSet& set) const {
    const std::string place = _sets + set.Name();
    const auto text = _disk->Read(place);
    if (!text) throw std::runtime_error("it is gone");
    try {
        return Read(set, *text);
    } catch (const std::exception&) {
        _disk->Remove(place);
        throw;
    }
}

void ContentFolder::CheckFiles(const ContentCatalogue& set) const {
    const auto damaged = std::ranges::count_if(set.files, [&](auto& entry) { return !Has(entry.second); });
    if (damaged > 0) throw std::runtime_error(fmt::format("{} files are missing or damaged", damaged));
}

void ContentFolder::Install(const ContentCatalogue& changed, std::string_view signedCatalogue) const {
    Json names = Json::array();
    for (auto& [name, file] : changed.files) names.push_back(name);
    const auto sets = Sets();
    const auto same = std::ranges::find(sets, changed.version, &InstalledSet::version);
    const InstalledSet set = same == sets.end() ? InstalledSet{changed.version} : *same;
    _disk->Replace(_sets + set.Name(), names.dump() + "\n" + std::string(signedCatalogue));
    RemoveOldSets();
}

InstalledSet ContentFolder::Count(const InstalledSet& set, int starts) const {
    const InstalledSet counted{set.version, starts};
    if (counted != set) _disk->Rename(_sets + set.Name(), _sets + counted.Name());
    return counted;
}

void ContentFolder::Prove(const InstalledSet& set) const {
    _disk->Rename(_sets + set.Name(), _sets + InstalledSet{set.version, std::nullopt}.Name());
    RemoveOldSets();
}

// Needed are the last one that is proven, the newest of those on trial, and those that have failed since: a server may still
// offer them.
void ContentFolder::RemoveOldSets() const {
    bool hasProven = false, hasTrial = false;
    for (auto& set : Sets()) {
        const bool isOnTrial = !set.IsProven() && !set.HasFailed();
        if (hasProven || (isOnTrial && hasTrial)) _disk->Remove(_sets + set.Name());
        hasProven |= set.IsProven();
        hasTrial |= isOnTrial;
    }
}

// --- Files ---

bool ContentFolder::IsSound(const std::string& place, const ContentFile& file) const {
    std::optional<std::string> content;
    try {
        content = _disk->Read(place);
        if (!content) return false;
    } catch (const std::system_error&) {
    }
    if (content && ContentFile::Of(*content) == file) return true;
    LogWarning("{} is damaged", place);
    _disk->Remove(place);
    return false;
}

bool ContentFolder::Has(const ContentFile& file) const { return IsSound(PlaceOf(file), file); }

std::int64_t ContentFolder::Begun(const ContentFile& file) const {
    std::error_code missing;
    const auto size = fs::file_size(PlaceOf(file) + kPart, missing);
    return missing ? 0 : std::int64_t(size);
}

void ContentFolder::Append(const ContentFile& file, std::string_view more) const { _disk->Append(PlaceOf(file) + kPart, more); }

bool ContentFolder::Finish(const ContentFile& file) const {
    const std::string part = PlaceOf(file) + kPart;
    if (!IsSound(part, file)) return false;
    _disk->Rename(part, PlaceOf(file));
    return true;
}

void ContentFolder::KeepOnly(std::set<std::string> needed) const {
    for (auto& set : Sets()) {
        if (set.HasFailed()) continue;
        try {
            for (auto& [name, file] : Open(set).files) needed.insert(file.sha256);
        } catch (const std::exception& damage) {
            LogWarning("set {} of new content cannot be used: {}", set.Name(), damage.what());
        }
    }
    for (auto& file : _disk->Files(_files))
        if (!needed.contains(file.substr(0, file.find('.')))) _disk->Remove(_files + file);
}

void ContentFolder::PutOff(std::int64_t version, double unixSeconds) const {
    _disk->Replace(_folder + kPutOff, fmt::format("{} {:.0f}\n", version, unixSeconds));
}

bool ContentFolder::IsPutOff(std::int64_t version, double unixSeconds) const {
    std::int64_t failed = 0;
    double time = 0;
    std::istringstream(_disk->Read(_folder + kPutOff).value_or("")) >> failed >> time;
    return failed == version && std::abs(unixSeconds - time) < kDay;
}

}  // namespace engine
