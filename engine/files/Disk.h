// The steps by which the store touches the disk. They stand apart so that a test can fail or stop between any two of them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

// Whatever was changed is on the disk when the call returns. Throws std::system_error when the device refuses.
class Disk {
public:
    virtual ~Disk() = default;

    virtual std::optional<std::string> Read(const std::string& file);  // empty when there is no such file
    virtual void Write(const std::string& file, std::string_view content);
    virtual void Rename(const std::string& from, const std::string& to);  // in one step, also over an older file
    virtual void Remove(const std::string& file);
};

}  // namespace engine
