/*
 * Reads a whole asset into memory when it is opened and serves later reads from that copy.
 */
#include "lumora/scripting/BehaviacFileManager.h"

#include <algorithm>

#include "engine/files/FileUtils.h"

int EngineBehaviacFile::Read(void* destination, uint32_t count) {
    if (!destination || bytes_.empty())
        return 0;
    // A read past the end is shortened: with 10 bytes, position 8 and count 5, 2 bytes are copied.
    // The position never exceeds the size, so the subtraction cannot wrap.
    const uint32_t size = std::min(count, GetSize() - position_);
    std::copy_n(bytes_.data() + position_, size, static_cast<uint8_t*>(destination));
    position_ += size;
    return 1;
}

std::unique_ptr<behaviour::File> BehaviacFileManager::FileOpen(const std::string& path) {
    // The path begins with "/", which is not part of the asset's name.
    std::vector<uint8_t> bytes = engine::FileUtils::getInstance()->getDataFromFile(path.substr(1));
    // An empty file counts as missing.
    return bytes.empty() ? nullptr : std::make_unique<EngineBehaviacFile>(std::move(bytes));
}

bool BehaviacFileManager::FileExists(const std::string& path) const {
    return engine::FileUtils::getInstance()->isFileExist(path);
}

int64_t BehaviacFileManager::FileGetSize(const std::string& path) const {
    return engine::FileUtils::getInstance()->getFileSize(path);
}
