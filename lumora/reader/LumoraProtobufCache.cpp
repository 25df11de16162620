/*
 * Reads scene files, parses them and hands out pointers to the cached messages. addLumoraInfo()
 * resolves the path first and reads the file only if that full path is not cached yet. The other
 * lookups never read a file. The returned pointers stay valid only as long as the entry stays in
 * documents_.
 */
#include "lumora/reader/LumoraProtobufCache.h"

#include <google/protobuf/arena.h>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "lumora/proto/LumoraInfo.pb.h"

namespace lumora {

/// A parsed file. The arena keeps its messages contiguous, in the order in which the reader visits them.
struct LumoraProtobufCache::Document {
    // Must stay declared before `file`, whose initializer allocates from it. The message belongs
    // to the arena and is freed along with it.
    google::protobuf::Arena memory;
    LumoraInfo::OrvFile* file = google::protobuf::Arena::CreateMessage<LumoraInfo::OrvFile>(&memory);
    std::string name;  ///< the one that the file was first asked for with
};

std::unique_ptr<LumoraProtobufCache::Document> LumoraProtobufCache::readDocument(
    const std::string& fullPath) {
    std::vector<uint8_t> bytes;
    engine::FileUtils::getInstance()->getContents(fullPath, &bytes);
    if (bytes.empty()) {
        engine::log("Scene file %s cannot be read", fullPath.c_str());
        return nullptr;
    }
    auto document = std::make_unique<Document>();
    // ParseFromArray() takes the length as an int, so the size is checked before the cast.
    if (bytes.size() > INT32_MAX ||
        !document->file->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        engine::log("Scene file %s is damaged", fullPath.c_str());
        return nullptr;
    }
    return document;
}

LumoraProtobufCache::LumoraProtobufCache() = default;
LumoraProtobufCache::~LumoraProtobufCache() = default;

LumoraProtobufCache* LumoraProtobufCache::getInstance() {
    static auto* const cache = new LumoraProtobufCache();
    return cache;
}

const LumoraInfo::OrvFile* LumoraProtobufCache::addLumoraInfo(const std::string& path) {
    const std::string fullPath = engine::FileUtils::getInstance()->fullPathForFilename(path);
    if (fullPath.empty()) {
        engine::log("Scene file %s is missing", path.c_str());
        return nullptr;
    }
    // The key is the resolved path, so if a hot update makes the same name resolve elsewhere, the
    // lookup misses and the new file is parsed.
    const auto found = documents_.find(fullPath);
    if (found != documents_.end())
        return found->second->file;
    std::unique_ptr<Document> document = readDocument(fullPath);
    if (!document)
        return nullptr;
    document->name = path;
    // Drops the document that this name led to before. If "menu.lumora" first resolved to one
    // folder and now resolves to another, the old entry goes and pointers to it become invalid.
    // This happens only after a successful parse, so a damaged replacement leaves the old entry in
    // place.
    std::erase_if(documents_, [&](const auto& earlier) { return earlier.second->name == path; });
    return documents_.emplace(fullPath, std::move(document)).first->second->file;
}

const LumoraInfo::OrvFile* LumoraProtobufCache::getLumoraInfoForKey(const std::string& path) const {
    const auto found = find(path);
    return found == documents_.end() ? nullptr : found->second->file;
}

void LumoraProtobufCache::removeLumoraInfoForKey(const std::string& path) {
    const auto found = find(path);
    if (found != documents_.end()) {
        documents_.erase(found);
    }
}

void LumoraProtobufCache::removeAllLumoraInfo() {
    documents_.clear();
}

LumoraProtobufCache::Documents::const_iterator LumoraProtobufCache::find(const std::string& path) const {
    // The path is tried as a key first, which avoids resolving one that is already full.
    const auto found = documents_.find(path);
    return found != documents_.end()
               ? found
               : documents_.find(engine::FileUtils::getInstance()->fullPathForFilename(path));
}

}  // namespace lumora
