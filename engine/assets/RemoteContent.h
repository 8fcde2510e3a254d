// New content for the game as it is installed, from a folder on a web server. It comes in parts, so that a cut connection or a
// kill costs the last part at most. Only when every file of a set is there and sound does the set count, all of it in one
// step; until then, and whenever something of it is damaged, the game has what it had.
//
// The player's saves come first: a set for which the device has no room to spare is not fetched. Nor does he pay for the same
// failure again and again: a set that was fetched in vain waits for a day. One with which the game has failed to come up three
// times is never taken again; the last that did well is there in its place, until a newer one comes.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/ContentCatalogue.h"
#include "engine/assets/ContentFolder.h"
#include "engine/core/Ref.h"
#include "engine/core/Service.h"
#include "engine/core/Task.h"
#include "engine/files/Disk.h"

namespace engine {

struct ContentSource {
    std::string address;    // https://... of the folder; without it nobody is asked and nothing is used
    std::string publicKey;  // of those who may make content
    std::string game;       // this build's version: another one's content is not for it
};

class RemoteContent : public Service<RemoteContent>, public Tracked {
public:
    // Takes into use what was installed last, so no asset may have been loaded yet. The folder is its own.
    RemoteContent(ContentSource source, const std::string& folder, std::shared_ptr<Disk> disk = std::make_shared<Disk>());
    ~RemoteContent() override;

    bool HasServer() const { return !_source.address.empty(); }

    // Asks which of the game's files are to change. Empty when that cannot be told; the log says why.
    using Names = std::vector<std::string>;
    Task<std::optional<Names>> Check();
    // Fetches what Check has found and installs it. False when it has stopped; after a cut connection it goes on from there.
    Task<bool> Download();
    std::int64_t Size() const { return _size; }  // bytes that were still to come at the last Check
    float Progress() const { return _size == 0 ? 1 : float(double(_received) / double(_size)); }

    // What is installed counts from the next start on. After this it counts now: the next load of each key gives the new content.
    Task<> Use();

    // A new set is on trial: a bad one would else be the last that a player ever got. To be called when the game has come up
    // with it; from then on it stays.
    Task<> Confirm();
    // The player leaves before the game could come up, which says nothing against the set; or he is back, and it can fail yet.
    void Excuse(bool isLeaving);

private:
    Task<std::optional<Names>> Ask();
    Task<Names> Compare(ContentCatalogue offered);
    Task<bool> Fetch();
    Task<> FetchFile(ContentFile file);
    Task<std::string> FetchPart(ContentFile file, std::int64_t from);
    Task<> Install();
    Task<> GiveUp(bool hasRoom);
    void CheckRoom() const;
    void OpenInstalled();
    void Replace(const ContentCatalogue& set);

    ContentSource _source;
    const ContentFolder _folder;
    // Each lists only the files that differ from those in the game's package. What is installed counts at the next start.
    ContentCatalogue _installed, _found;
    std::string _signed;                   // the whole catalogue of what was found
    std::int64_t _newest = 0;              // version that is here
    std::set<std::int64_t> _failed;        // versions with which the game did not come up
    std::optional<InstalledSet> _onTrial;  // when this run reads it
    int _starts = 0;                       // of it, with this one
    std::set<std::string> _inUse;          // the checksums of the files that this run reads
    std::vector<ContentFile> _missing;
    std::int64_t _size = 0, _received = 0;
    Task<std::optional<Names>> _check;
    Task<bool> _download;
};

}  // namespace engine
