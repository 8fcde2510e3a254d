#include "engine/files/Store.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <mutex>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <thread>

#include <fmt/format.h>

#include "engine/core/Log.h"

namespace engine {

namespace {

// The store's own files begin with a dot, which no other file may.
constexpr const char* kJournal = "/.journal";
constexpr const char* kUnfinished = "/.unfinished";

void CheckName(const std::string& file) {
    const std::string path = "/" + file;
    if (path.find("/.") != std::string::npos || path.find("//") != std::string::npos || path.back() == '/')
        throw std::invalid_argument("not a name for a saved file: " + file);
}

// Length and checksum of what follows: a journal that was cut short does not fit them.
std::string SealOf(std::string_view text) {
    std::uint64_t sum = 0xcbf29ce484222325;
    for (const char c : text) sum = (sum ^ std::uint8_t(c)) * 0x100000001b3;
    return fmt::format("{:016x} {:016x}\n", text.size(), sum);
}

}  // namespace

struct Store::Worker {
    const std::string folder;
    const std::unique_ptr<Disk> disk;

    std::mutex lock;
    std::condition_variable wake, rest;
    Contents waiting;  // all that is not on the disk yet, except for
    Contents writing;  // what is being written
    bool isDue = false;
    bool isEnding = false;
    std::string failure;  // of the last write
    std::atomic<bool> hasFailed = false;
    std::thread thread;

    Worker(std::string inFolder, std::unique_ptr<Disk> onDisk) : folder(std::move(inFolder)), disk(std::move(onDisk)) {
        waiting = ReadJournal();
        isDue = !waiting.empty();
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

    void Add(Contents& changes) {
        {
            const std::lock_guard guard(lock);
            changes.merge(waiting);  // keeps the newer ones
            waiting.swap(changes);
            isDue = true;
        }
        changes.clear();
        wake.notify_one();
    }

    bool Finish() {
        std::unique_lock guard(lock);
        isDue |= !waiting.empty();
        wake.notify_one();
        rest.wait(guard, [&] { return !isDue && writing.empty(); });
        return waiting.empty();
    }

    void Run() {
        std::unique_lock guard(lock);
        while (true) {
            wake.wait(guard, [&] { return isDue || isEnding; });
            if (!isDue) return;
            isDue = false;
            writing.swap(waiting);
            guard.unlock();
            std::string error = TryWrite();
            guard.lock();
            if (!error.empty()) waiting.merge(writing);  // once more with the next commit
            writing.clear();
            hasFailed = !error.empty();
            failure = std::move(error);
            rest.notify_all();
        }
    }

    std::string TryWrite() const {
        try {
            Write();
            return {};
        } catch (const std::exception& error) {
            return error.what();
        }
    }

    void Write() const {
        nlohmann::json files = nlohmann::json::object();
        for (const auto& [file, content] : writing) files[file] = content ? nlohmann::json(*content) : nlohmann::json();
        std::string journal;
        nlohmann::json::to_msgpack(files, journal);
        Replace(folder + kJournal, SealOf(journal) + journal);

        for (const auto& [file, content] : writing) {
            if (content)
                Replace(folder + "/" + file, *content);
            else
                disk->Remove(folder + "/" + file);
        }
        disk->Remove(folder + kJournal);
    }

    void Replace(const std::string& file, std::string_view content) const {
        disk->Write(folder + kUnfinished, content);
        disk->Rename(folder + kUnfinished, file);
    }

    Contents ReadJournal() const {
        const std::string journal = disk->Read(folder + kJournal).value_or("");
        const std::size_t start = journal.find('\n') + 1;
        const std::string_view text = std::string_view(journal).substr(start);
        if (start == 0 || journal.compare(0, start, SealOf(text)) != 0) return {};
        const nlohmann::json files = nlohmann::json::from_msgpack(text);
        Contents contents;
        for (const auto& [file, content] : files.items())
            contents[file] = content.is_null() ? std::nullopt : std::optional(content.get<std::string>());
        return contents;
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
    {
        const std::lock_guard guard(_worker->lock);
        for (const Contents* contents : {&_worker->waiting, &_worker->writing})
            if (const auto found = contents->find(file); found != contents->end()) return found->second;
    }
    return _worker->disk->Read(_folder + "/" + file);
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

bool Store::HasFailed() const { return _worker->hasFailed; }

// On the main thread, and once until saving works again.
void Store::TellFailure() {
    if (HasFailed() == _isFailureTold) return;
    const std::lock_guard guard(_worker->lock);
    _isFailureTold = _worker->hasFailed;
    if (_isFailureTold)
        LogError("progress cannot be saved at the moment: {}", _worker->failure);
    else
        LogInfo("progress is saved again");
}

}  // namespace engine
