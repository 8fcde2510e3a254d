// Saving: one deed, one commit. Whatever changes in a frame reaches the disk together or not at all.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Service.h"
#include "engine/files/Disk.h"

namespace engine {

// A record with a file of its own. It lives at least until the end of the frame in which it was marked,
// and stays where it is: a copy would be another record of the same file.
class Saved : public Tracked {
public:
    Saved() = default;
    Saved(const Saved&) = delete;

    virtual std::string SaveFile() const = 0;  // relative to the save folder
    virtual std::string SaveText() const = 0;  // the file's whole new content
};

// The new contents of a frame go into one journal file, which is flushed and then put in place file by file.
// A start finishes a complete journal and drops a torn one. A worker writes, in order.
//
// Files are named relative to the folder, "GameSaveData/CheckInData"; names that lead out of it or begin with a dot
// throw std::invalid_argument.
class Store : public Service<Store> {
public:
    explicit Store(std::string folder, std::unique_ptr<Disk> disk = std::make_unique<Disk>());
    ~Store();  // writes what is left

    const std::string& Folder() const { return _folder; }

    // The record's content is asked for at the end of the frame, so further changes of the frame go along.
    void Mark(const Saved& record);
    // For files without a record.
    void Put(const std::string& file, std::string content);
    void Remove(const std::string& file);

    // What was last saved, also when it is still on its way to the disk. Throws std::system_error when there is a file
    // but the device cannot read it: going on as if there were none would destroy it.
    std::optional<std::string> Read(const std::string& file) const;
    // Keeps a copy of an unreadable file under another name, so that the next save does not destroy it.
    void SetAside(const std::string& file);

    void Commit();           // the loop, at the end of each frame
    bool Flush();            // commits and waits for the disk; false when something could not be written
    bool HasFailed() const;  // the last write; it is tried again with the next one

private:
    using Contents = std::map<std::string, std::optional<std::string>>;  // no content: the file goes
    struct Worker;
    void TellFailure();

    std::string _folder;
    std::vector<Ref<const Saved>> _marked;
    Contents _changes;  // of this frame, without those of marked records
    bool _isFailureTold = false;
    std::unique_ptr<Worker> _worker;
};

}  // namespace engine
