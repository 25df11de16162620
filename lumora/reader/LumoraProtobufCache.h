#pragma once

#include <memory>
#include <string>
#include <unordered_map>

namespace LumoraInfo {
class OrvFile;
}

namespace lumora {

/// A cache of parsed scene files. Each file is parsed once and kept until it is removed, or until a hot
/// update has put another file in its place and that one is parsed. Main thread only.
class LumoraProtobufCache {
public:
    /// Returns the shared cache, which is created on first use and never destroyed.
    static LumoraProtobufCache* getInstance();

    /// Returns the parsed file, reading it on first use. The cache owns the document. Logs an error and
    /// returns null if the file is missing, empty or damaged; the next call then tries again.
    const LumoraInfo::OrvFile* addLumoraInfo(const std::string& path);
    /// Returns the cached document, or null if the file is not cached. Never reads the file.
    const LumoraInfo::OrvFile* getLumoraInfoForKey(const std::string& path) const;

    /// Destroys the cached document, invalidating all pointers to it. Does nothing if the file is not cached.
    void removeLumoraInfoForKey(const std::string& path);
    void removeAllLumoraInfo();

private:
    LumoraProtobufCache();
    ~LumoraProtobufCache();

    struct Document;
    using Documents = std::unordered_map<std::string, std::unique_ptr<const Document>>;

    static std::unique_ptr<Document> readDocument(const std::string& fullPath);
    Documents::const_iterator find(const std::string& path) const;

    // Keyed by full path.
    Documents documents_;
};

}  // namespace lumora
