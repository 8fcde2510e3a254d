// What the device has of new content. A set's file holds its catalogue as it was signed, and its name tells how the game has done
// with it: so each change is a single step, which a kill leaves out or not.
//
//     sets/1767261600      The game has come up with it, and goes back to it when a newer one fails.
//     sets/1767348000.2    It is on trial and was started twice. After the third time it has failed, and never comes again.
//     files/03ba...        Their files, by checksum.
//     files/9f2c....part   Has not come whole yet.
//     put-off              The set that was fetched in vain, and when.
//
// Copies speak of the same folder, also those on other threads.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/ContentCatalogue.h"
#include "engine/files/Disk.h"

namespace engine {

struct InstalledSet {
    static constexpr int kMostStarts = 3;

    std::int64_t version = 0;
    std::optional<int> starts = 0;  // that have failed or are under way; none is counted once the game has come up

    bool IsProven() const { return !starts; }
    bool HasFailed() const { return starts >= kMostStarts; }
    std::string Name() const;
    bool operator==(const InstalledSet&) const = default;
};

class ContentFolder {
public:
    // Each build has a folder of its own within the given one.
    ContentFolder(const std::string& folder, std::string game, std::string publicKey, std::shared_ptr<Disk> disk);

    // To be called first: removes what other builds have left, and links in the place of our folders. Saves from a stranger may
    // hold them, and much is removed here that nobody needs: none of it may lie elsewhere.
    void CleanUp() const;

    std::vector<InstalledSet> Sets() const;  // the newest first
    // Its files that differ from those in the game's package. Removes a set that is not as it was signed, and throws
    // std::exception.
    ContentCatalogue Open(const InstalledSet& set) const;
    void CheckFiles(const ContentCatalogue& set) const;  // throws std::runtime_error unless all of them are there, and sound
    // On trial, unless the game has already come up with that version. The last set with which it has stays beside it.
    void Install(const ContentCatalogue& changed, std::string_view signedCatalogue) const;
    InstalledSet Count(const InstalledSet& set, int starts) const;  // gives it as it is then
    void Prove(const InstalledSet& set) const;                      // the ones before it are no longer needed

    std::string PlaceOf(const ContentFile& file) const { return _files + file.sha256; }
    bool Has(const ContentFile& file) const;            // whole and sound; a damaged one is removed
    std::int64_t Begun(const ContentFile& file) const;  // bytes that have come of it
    void Append(const ContentFile& file, std::string_view more) const;
    bool Finish(const ContentFile& file) const;  // false when what has come is damaged, and gone
    // Removes all but the files of the sets and these, named by their checksums.
    void KeepOnly(std::set<std::string> needed) const;
    std::int64_t Room() const { return _disk->Room(_folder); }

    void PutOff(std::int64_t version, double unixSeconds) const;
    bool IsPutOff(std::int64_t version, double unixSeconds) const;  // for a day

private:
    ContentCatalogue Read(const InstalledSet& set, std::string_view text) const;
    void RemoveOldSets() const;
    bool IsSound(const std::string& place, const ContentFile& file) const;

    std::string _others, _folder, _sets, _files, _game, _publicKey;
    std::shared_ptr<Disk> _disk;
};

}  // namespace engine
