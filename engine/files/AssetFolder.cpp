/*
 * Serves asset names as paths below a root folder, leaving lookup and reading to the disk
 * functions.
 */
#include "engine/files/AssetFolder.h"

#include "engine/files/Disk.h"

namespace engine {

FileInfo AssetFolder::inspect(const std::string& name) const {
    return disk::inspect(root_ / name);
}

FileUtils::Status AssetFolder::read(const std::string& name, std::vector<uint8_t>* data) const {
    return disk::read(root_ / name, data);
}

}  // namespace engine
