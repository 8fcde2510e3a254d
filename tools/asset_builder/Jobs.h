// What there is to build, and building only what changed since the last time.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tools/asset_builder/Files.h"

namespace builder {

// Makes some files of the target from some files of the source.
struct Job {
    std::vector<std::string> outputs;                    // relative to the target
    std::string fingerprint;                             // of everything that the outputs are made from
    std::vector<std::function<void()>> parts;            // may run side by side, in any order
    std::function<void(const fs::path& target)> finish;  // once all parts are done; writes the outputs
    // Outputs that only show when it is finished. Its fingerprint must be no other job's.
    std::function<std::vector<std::string>()> more = {};
};

struct Report {
    int built = 0, unchanged = 0, removed = 0;
    std::vector<std::string> mistakes;
};

// Runs the jobs whose fingerprint or outputs differ from what the target's manifest says, on all processors, and
// removes the files of jobs that are gone, once there are no mistakes. Files in the target that no job ever wrote stay
// untouched.
Report RunJobs(std::vector<Job> jobs, const fs::path& target);

}  // namespace builder
