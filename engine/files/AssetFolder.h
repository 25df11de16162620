#pragma once

#include <filesystem>

#include "engine/files/AssetSource.h"

namespace engine {

/// Serves the packaged files from a folder on disk, as on a developer's machine.
class AssetFolder : public AssetSource {
public:
    /// The folder need not exist yet.
    explicit AssetFolder(const std::string& path) : root_(path) {}

    FileInfo inspect(const std::string& name) const override;
    FileUtils::Status read(const std::string& name, std::vector<uint8_t>* data) const override;

private:
    std::filesystem::path root_;
};

}  // namespace engine
