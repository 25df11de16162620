#pragma once

#include <memory>
#include <string>
#include <unordered_map>

namespace LumoraInfo {
class OrvFile;
}

namespace lumora {

/// Every scene file that was read, parsed once and kept until it is removed. Main thread only.
class LumoraProtobufCache {
public:
    /// Made on first use and never destroyed.
    static LumoraProtobufCache* getInstance();

    /// The parsed file, read on first use. Null, with a log line, when it is missing, empty or damaged: then
    /// the next call tries again. The document belongs to the cache, which only hands it out for reading.
    const LumoraInfo::OrvFile* addLumoraInfo(const std::string& path);
    /// The same without reading: null for a file that is not cached.
    const LumoraInfo::OrvFile* getLumoraInfoForKey(const std::string& path) const;

    /// Nobody may use the document any more. Quiet for a file that is not cached.
    void removeLumoraInfoForKey(const std::string& path);
    void removeAllLumoraInfo();

private:
    LumoraProtobufCache();
    ~LumoraProtobufCache();

    struct Document;
    using Documents = std::unordered_map<std::string, std::unique_ptr<const Document>>;

    static std::unique_ptr<const Document> readDocument(const std::string& fullPath);
    Documents::const_iterator find(const std::string& path) const;

    // By full path.
    Documents documents_;
};

}  // namespace lumora
