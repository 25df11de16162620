#pragma once

#include <memory>
#include <string>
#include <vector>

#include "behaviour/FileManager.h"

/// A file that has been read into memory.
class EngineBehaviacFile : public behaviour::File {
public:
    explicit EngineBehaviacFile(std::vector<uint8_t> bytes) : bytes_(std::move(bytes)) {}

    uint32_t GetSize() const override { return static_cast<uint32_t>(bytes_.size()); }
    int Read(void* destination, uint32_t count) override;

private:
    std::vector<uint8_t> bytes_;
    uint32_t position_ = 0;
};

/// Finds tree files through the engine's file utilities, as the game's other assets.
class BehaviacFileManager : public behaviour::FileManager {
public:
    std::unique_ptr<behaviour::File> FileOpen(const std::string& path) override;

    // ---- The path of these is an asset's name, without the "/" that FileOpen() takes.

    bool FileExists(const std::string& path) const;
    /// Returns the size in bytes, or -1 if there is no such file.
    int64_t FileGetSize(const std::string& path) const;
};
