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
    /// Has the engine ask this one from now on; getInstance() does it for the program's own.
    void install();

    // ---- Steps of the construction. They may be repeated while no other thread reads files.

    /// Asks the Java side for the package name, which is the key.
    void setupPackName();
    /// Reads the manifest and deciphers its missing music. One that cannot be read redirects nothing new.
    void setupConfFileRoot();
    /// Deciphers the music that is not in the writable folder.
    void checkDecodeMusicFiles();
    /// Writes the plain content of a stored file to the full path `target`; nothing when it has none.
    void decSingleFile(const std::string& source, const std::string& target);

    // ---- The package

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
    std::vector<uint8_t> readDeciphered(const std::string& name);
    void readManifest();

    bool hunXiao_ = false;
    /// The engine deciphers what the manifest lists as it reads it.
    bool inited_ = false;
    std::string manifestPath_;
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
