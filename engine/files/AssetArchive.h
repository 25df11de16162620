#pragma once

#include <memory>
#include <mutex>
#include <unordered_map>

#include "engine/files/AssetSource.h"

struct zip;

namespace engine {

/// Serves the packaged files from the folder "assets/" of a zip archive, which is where an APK has them.
/// Lookups use an in-memory index and never block; reads are serialised.
class AssetArchive : public AssetSource {
public:
    /// Opens the archive at `path` and keeps it open. Returns null, and logs why, if the file is not a zip
    /// archive or contains no assets.
    static std::unique_ptr<AssetArchive> open(const std::string& path);
    ~AssetArchive() override;

    FileInfo inspect(const std::string& name) const override;
    /// Fails with ReadFailed if the content does not match the checksum in the archive.
    FileUtils::Status read(const std::string& name, std::vector<uint8_t>* data) const override;

private:
    struct Entry {
        FileInfo info;
        /// The position of a file in the archive's directory.
        uint64_t index = 0;
    };

    explicit AssetArchive(zip* archive);
    void addFoldersOf(const std::string& name);

    /// Guards `archive_`, which the zip library lets only one thread use at a time.
    mutable std::mutex mutex_;
    zip* const archive_;
    std::unordered_map<std::string, Entry> entries_;
};

}  // namespace engine
