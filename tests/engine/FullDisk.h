// A disk that refuses after so many steps, until there is room again.
#pragma once

#include <atomic>
#include <system_error>

#include "engine/files/Disk.h"

struct FullDisk : engine::Disk {
    static constexpr int kRoom = 1'000'000;

    explicit FullDisk(std::atomic<int>& left) : left(left) {}
    void Write(const std::string& file, std::string_view content) override {
        Spend(file);
        Disk::Write(file, content);
    }
    void Append(const std::string& file, std::string_view content) override {
        Spend(file);
        Disk::Append(file, content);
    }
    void Rename(const std::string& from, const std::string& to) override {
        Spend(to);
        Disk::Rename(from, to);
    }
    void Remove(const std::string& file) override {
        Spend(file);
        Disk::Remove(file);
    }

    std::atomic<int>& left;

private:
    void Spend(const std::string& file) {
        if (left == 0) throw std::system_error(ENOSPC, std::generic_category(), file);
        --left;
    }
};
