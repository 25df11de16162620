#pragma once

#include <map>
#include <mutex>

#include "engine/files/FileUtils.h"
#include "engine_ext/resources/ResourceManifest.h"

/// Leads the engine to packaged files that are stored under other names, and deciphers what it reads of them.
/// A package without a manifest is left alone.
class BigFile : public engine::FileRedirector {
public:
    /// The program's own, made on first use, which is when the engine starts to ask it. Never destroyed.
    static BigFile* getInstance();

    /// Reads the manifest, and deciphers music that is not in the writable folder yet. The program uses
    /// getInstance(); this is for tests. With `cacheEnabled` deciphered contents stay in memory.
    explicit BigFile(bool cacheEnabled);

    /// Whether the package has a manifest.
    bool isHunXiao() const { return hunXiao_; }
    /// File names of the package's sound banks.
    const std::vector<std::string>& getWiseBnkFiles() const { return manifest_.banks; }
    /// Enciphers or deciphers in place, with the application's package name as key.
    void rc4_crypt(uint8_t* data, size_t length) const;

    void targetFileNameFromDirAndFile(std::string* directory, std::string* file) override;
    bool needDecode(const std::string& fullPath) override;
    void decode(const std::string& fullPath, std::vector<uint8_t>* data) override;

    // ---- Contents kept in memory. Without a cache nothing is kept.

    void saveDataToCache(const std::string& fullPath, const std::vector<uint8_t>& data);
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) override;
    void clearDataCache();

private:
    void readManifest(const std::string& path);
    void checkDecodeMusicFiles() const;
    void decSingleFile(const std::string& source, const std::string& target) const;

    bool hunXiao_ = false;
    /// What precedes the names of stored files in full paths.
    std::string resourceRoot_;
    /// Where deciphered music lies.
    std::string musicDir_;
    std::string packageName_;
    ResourceManifest manifest_;

    const bool cacheEnabled_;
    std::mutex cacheLock_;
    std::map<std::string, std::vector<uint8_t>> dataCache_;
};
