#include "engine/files/Store.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>
#include <thread>
#include <utility>

#include <fmt/format.h>

#include "engine/core/Log.h"

namespace engine {

namespace {

// The store's own files begin with a dot, which no other file may.
constexpr const char* kJournals[] = {"/.journal", "/.journal2"};
constexpr const char* kUnfinished = "/.unfinished";
constexpr const char* kLock = "/.lock";
constexpr const char* kNumber = ".number";  // of the commit, among the files of its journal

constexpr std::chrono::seconds kNextTry(1);

bool IsName(const std::string& file) {
    const std::string path = "/" + file;
    return path.find("/.") == std::string::npos && path.find("//") == std::string::npos && path.back() != '/';
}

void CheckName(const std::string& file) {
    if (!IsName(file)) throw std::invalid_argument("not a name for a saved file: " + file);
}

// Length and checksum of what follows: a journal with one wrong bit does not fit them.
std::string SealOf(std::string_view text) {
    std::uint64_t sum = 0xcbf29ce484222325;
    for (const char c : text) sum = (sum ^ std::uint8_t(c)) * 0x100000001b3;
    return fmt::format("{:016x} {:016x}\n", text.size(), sum);
}

}  // namespace

struct Store::Worker {
    const std::string folder;
    const std::unique_ptr<Disk> disk;
    const FileLock folderLock;
    std::int64_t number = 0;  // of the last commit that is on the disk

    std::mutex lock;
    std::condition_variable wake, rest;
    Contents contents;              // everything that is saved
    std::set<std::string> changed;  // files that may be otherwise on the disk
    bool isDue = false;
    bool isWriting = false;
    bool isEnding = false;
    bool hasFailed = false;  // the last commit is not on the disk
    std::string failure;     // of the last write
    std::thread thread;

    Worker(std::string inFolder, std::unique_ptr<Disk> onDisk)
        : folder(std::move(inFolder)), disk(std::move(onDisk)), folderLock(folder + kLock) {
        Contents saved;
        for (const char* journal : kJournals) ReadJournal(folder + journal, saved);
        if (number == 0) ReadFiles(saved);
        Add(saved);  // what the disk has otherwise by now is mended
        thread = std::thread([this] { Run(); });
    }

    ~Worker() {
        {
            const std::lock_guard guard(lock);
            isEnding = true;
        }
        wake.notify_one();
        thread.join();
    }

    // Takes the journal over if it is whole and newer than what is there.
    void ReadJournal(const std::string& file, Contents& saved) {
        const std::string journal = TryRead(file).value_or("");
        const std::size_t start = journal.find('\n') + 1;
        const std::string_view text = std::string_view(journal).substr(start);
        if (start == 0 || journal.compare(0, start, SealOf(text)) != 0) {
            if (!journal.empty()) LogWarning("{} is damaged", file);
            return;
        }
        nlohmann::json files = nlohmann::json::from_msgpack(text);
        const std::int64_t found = std::stoll(files.value(kNumber, "0"));
        if (found < number) return;
        number = found;
        files.erase(kNumber);
        saved.clear();
        for (const auto& [name, content] : files.items())
            saved[name] = content.is_null() ? std::nullopt : std::optional(content.get<std::string>());
    }

    // Without a journal that knows them all, what the files say counts. An earlier version's journal has no number and
    // holds only what was to be written last.
    void ReadFiles(Contents& saved) {
        for (const std::string& file : disk->Files(folder))
            if (IsName(file) && !file.ends_with(".log") && !saved.contains(file)) saved[file] = disk->Read(folder + "/" + file);
    }

    std::optional<std::string> TryRead(const std::string& file) const {
        try {
            return disk->Read(file);
        } catch (const std::system_error&) {
            return std::nullopt;  // a damaged one, and replaced like that
        }
    }

    void Add(Contents& changes) {
        {
            const std::lock_guard guard(lock);
            for (auto& [file, content] : changes) {
                if (!folderLock.IsTaken()) changed.insert(file);
                contents[file] = std::move(content);
            }
            isDue = !changed.empty();
        }
        changes.clear();
        wake.notify_one();
    }

    void WriteRest() {
        const std::lock_guard guard(lock);
        isDue |= !changed.empty();
        wake.notify_one();
    }

    bool Finish() {
        WriteRest();
        std::unique_lock guard(lock);
        rest.wait(guard, [&] { return !isDue && !isWriting; });
        return !hasFailed;
    }

    void Run() {
        std::unique_lock guard(lock);
        while (true) {
            const auto isCalled = [&] { return isDue || isEnding; };
            if (hasFailed)
                wake.wait_for(guard, kNextTry, isCalled);
            else
                wake.wait(guard, isCalled);
            if (isEnding && !isDue) return;
            isDue = false;
            isWriting = true;
            const Contents all = contents;
            std::set<std::string> files = std::exchange(changed, {});
            guard.unlock();

            const std::int64_t before = number;
            std::string error;
            try {
                Write(all, files);
            } catch (const std::exception& refusal) {
                error = refusal.what();
            }

            guard.lock();
            changed.merge(files);
            isWriting = false;
            hasFailed = number == before;
            failure = std::move(error);
            rest.notify_all();
        }
    }

    // With the journal the commit is done. The files follow one by one; those that don't stay in the list.
    void Write(const Contents& all, std::set<std::string>& files) {
        nlohmann::json journal = {{kNumber, std::to_string(number + 1)}};
        for (const auto& [file, content] : all) journal[file] = content ? nlohmann::json(*content) : nlohmann::json();
        std::string text;
        nlohmann::json::to_msgpack(journal, text);
        Replace(folder + kJournals[(number + 1) % 2], SealOf(text) + text);
        ++number;

        for (auto file = files.begin(); file != files.end(); file = files.erase(file)) {
            const std::string path = folder + "/" + *file;
            const auto& content = all.at(*file);
            if (!content)
                disk->Remove(path);
            else if (TryRead(path) != content)
                Replace(path, *content);
        }
    }

    void Replace(const std::string& file, std::string_view content) const {
        disk->Write(folder + kUnfinished, content);
        disk->Rename(folder + kUnfinished, file);
    }
};

Store::Store(std::string folder, std::unique_ptr<Disk> disk)
    : _folder(std::move(folder)), _worker(std::make_unique<Worker>(_folder, std::move(disk))) {}

Store::~Store() { Flush(); }

void Store::Mark(const Saved& record) {
    if (std::find(_marked.begin(), _marked.end(), &record) == _marked.end()) _marked.emplace_back(record);
}

void Store::Put(const std::string& file, std::string content) {
    CheckName(file);
    _changes[file] = std::move(content);
}

void Store::Remove(const std::string& file) {
    CheckName(file);
    _changes[file] = std::nullopt;
}

std::optional<std::string> Store::Read(const std::string& file) const {
    CheckName(file);
    for (const auto& record : _marked)
        if (record && record->SaveFile() == file) return record->SaveText();
    if (const auto found = _changes.find(file); found != _changes.end()) return found->second;
    const std::lock_guard guard(_worker->lock);
    const auto found = _worker->contents.find(file);
    return found == _worker->contents.end() ? std::nullopt : found->second;
}

void Store::SetAside(const std::string& file) {
    const auto content = Read(file);
    for (int number = 1; content; ++number) {
        const std::string name = fmt::format("{}.unreadable{}", file, number);
        const auto before = Read(name);
        if (!before) Put(name, *content);
        if (!before || before == content) return;
    }
}

void Store::Commit() {
    TellFailure();
    for (const auto& record : _marked) {
        try {
            if (record)
                Put(record->SaveFile(), record->SaveText());
            else
                LogError("a record was destroyed in the frame that changed it: the change is lost");
        } catch (const std::exception& failure) {
            LogError("a record cannot be saved: {}", failure.what());
        }
    }
    _marked.clear();
    if (!_changes.empty()) _worker->Add(_changes);
}

bool Store::Flush() {
    Commit();
    const bool isOnDisk = _worker->Finish();
    TellFailure();
    return isOnDisk;
}

void Store::TryAgain() { _worker->WriteRest(); }

bool Store::IsOpenElsewhere() const { return _worker->folderLock.IsTaken(); }

bool Store::HasFailed() const {
    const std::lock_guard guard(_worker->lock);
    return _worker->hasFailed;
}

// On the main thread, and once until everything works again.
void Store::TellFailure() {
    std::unique_lock guard(_worker->lock);
    if (_worker->failure.empty() != _isFailureTold) return;
    const std::string failure = _worker->failure;
    guard.unlock();
    _isFailureTold = !failure.empty();
    if (_isFailureTold)
        LogError("not everything can be saved at the moment: {}", failure);
    else
        LogInfo("everything is saved again");
}

}  // namespace engine
