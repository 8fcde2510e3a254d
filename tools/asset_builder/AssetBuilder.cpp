#include "tools/asset_builder/AssetBuilder.h"

#include <map>
#include <set>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "tools/asset_builder/Atlas.h"
#include "tools/asset_builder/MapDrawing.h"
#include "tools/asset_builder/Svg.h"

namespace builder {

namespace {

// These folders only sort things for designers: assets/pages/Common/TipLayer.page has the key "Common/TipLayer".
const std::set<std::string> kSortingFolders{"pages", "levels", "tables", "texts", "styles", "sounds", "skeletons", "particles"};
// Each folder in here that holds files is an atlas: assets/art/Common/CommonAtlas has the key "Common/CommonAtlas".
constexpr auto kArt = "art";

// Two builds of one target wait for each other.
class Lock {
public:
    explicit Lock(const fs::path& target) : _file(open((target / ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0644)) {
        flock(_file, LOCK_EX);
    }
    ~Lock() { close(_file); }

private:
    int _file;
};

std::string KeyOf(const fs::path& inSource) {
    const std::string folder = inSource.begin()->string();
    return kSortingFolders.contains(folder) ? inSource.lexically_relative(folder).string() : inSource.string();
}

Job CopyJob(const fs::path& file, const std::string& key) {
    return {{key}, Fingerprint().Add(ReadFile(file)).Text(), {}, [file, key](const fs::path& target) {
                WriteFile(target / key, ReadFile(file));
            }};
}

Job MapJob(const fs::path& file, const std::string& key) {
    return {{key}, Fingerprint().Add(ReadFile(file)).Text(), {}, [file, key](const fs::path& target) {
                WriteFile(target / key, MapFromDrawing(file));
            }};
}

// What cannot even be planned reports its mistake like any other job, and its old files stay until it is mended.
Job FailingJob(std::vector<std::string> outputs, const std::string& mistake) {
    return {std::move(outputs), "", {[mistake] { throw std::runtime_error(mistake); }}, {}};
}

}  // namespace

Report BuildAssets(const fs::path& source, const fs::path& target, const fs::path& packages) {
    fs::create_directories(target);
    const Lock lock(target);
    UseFonts(target / "fonts");

    std::vector<Job> jobs;
    std::set<std::string> atlases;
    std::map<std::string, fs::path> origins;
    for (auto& file : FilesBelow(source)) {
        if (file.extension() == ".md") continue;  // notes for designers
        const fs::path inSource = file.lexically_relative(source);
        if (*inSource.begin() == kArt) {
            atlases.insert(inSource.parent_path().lexically_relative(kArt).string());
            continue;
        }
        const std::string key = KeyOf(inSource);
        auto [origin, isNew] = origins.try_emplace(key, file);
        if (!isNew)
            jobs.push_back(FailingJob({key}, file.string() + ": has the same key as " + origin->second.string()));
        else
            jobs.push_back(file.extension() == ".map" ? MapJob(file, key) : CopyJob(file, key));
    }
    for (auto& key : atlases) {
        try {
            jobs.push_back(AtlasJob(source / kArt, key, packages));
        } catch (const std::exception& mistake) {
            jobs.push_back(FailingJob({key + ".atlas", key + ".png"}, mistake.what()));
        }
    }
    return RunJobs(std::move(jobs), target);
}

}  // namespace builder
