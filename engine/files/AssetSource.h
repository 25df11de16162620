#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/files/FileUtils.h"

namespace engine {

/// The kind and size of an entry on disk or among the assets.
struct FileInfo {
    enum class Kind { Missing, File, Folder, Other };

    Kind kind = Kind::Missing;
    /// The length of a file in bytes.
    int64_t size = 0;
    /// The CRC-32 of a file's content, if that is known without reading it.
    std::optional<uint32_t> checksum = {};
};

/// Supplies the packaged files that FileUtils serves under "assets/". Names are relative to that folder and
/// contain no ".", ".." or doubled slash; "" names the folder itself. Several threads may call at once.
class AssetSource {
public:
    virtual ~AssetSource() = default;

    /// Returns the kind and size of the entry `name`. The name of a folder may end in "/".
    virtual FileInfo inspect(const std::string& name) const = 0;
    /// Replaces `data` with the whole content of a file, as it is stored. `data` is empty after a failure.
    virtual FileUtils::Status read(const std::string& name, std::vector<uint8_t>* data) const = 0;
};

}  // namespace engine
