#pragma once

#include <map>
#include <mutex>

#include "engine/files/FileUtils.h"
#include "engine_ext/resources/ResourceManifest.h"

/// Gives the engine access to an obfuscated package: redirects paths to the names that the files are stored
/// under, and decrypts their contents as they are read. It has no effect on a package without a manifest.
class BigFile : public engine::FileRedirector {
public:
    /// Returns the singleton, which is never destroyed. The first call creates it and, if the package has a
    /// manifest, installs it.
    static BigFile* getInstance();

    /// Reads the manifest. If `cacheEnabled` is true, decrypted contents are cached in memory. Public for
    /// tests; the game uses getInstance().
    explicit BigFile(bool cacheEnabled);
    /// Makes this object the engine's file redirector. getInstance() does this for the singleton.
    void install();

    // ---- Initialization steps. They may be repeated as long as no other thread is reading files.

    /// Fetches the application's package name, which is the encryption key, from the Java side.
    void setupPackName();
    /// Reads the manifest. If it cannot be read, the redirections stay as they were.
    void setupConfFileRoot();
    /// Decrypts the stored file `source` and writes it to the full path `target`. Writes nothing if the
    /// source is missing or empty.
    void decSingleFile(const std::string& source, const std::string& target);

    // ---- The package

    /// Returns whether the package is obfuscated, that is, whether it has a manifest.
    bool isHunXiao() const { return hunXiao_; }
    /// Returns the file names of the package's sound banks.
    const std::vector<std::string>& getWiseBnkFiles() const { return manifest_.banks; }
    /// Encrypts or decrypts `data` in place, using the application's package name as the key.
    void rc4_crypt(uint8_t* data, size_t length) const;

    void targetFileNameFromDirAndFile(std::string* directory, std::string* file) override;
    bool needDecode(const std::string& fullPath) override;
    void decode(const std::string& fullPath, std::vector<uint8_t>* data) override;

    // ---- The cache of decrypted contents. It stores nothing unless it was enabled in the constructor.

    void saveDataToCache(const std::string& fullPath, const std::vector<uint8_t>& data);
    bool getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) override;
    void clearDataCache();

private:
    std::vector<uint8_t> readDeciphered(const std::string& name);
    void readManifest();

    bool hunXiao_ = false;
    /// True after install(). From then on the engine decrypts the files in the manifest as it reads them.
    bool inited_ = false;
    std::string manifestPath_;
    /// The prefix that turns the name of a stored file into its full path.
    std::string resourceRoot_;
    std::string packageName_;
    ResourceManifest manifest_;

    const bool cacheEnabled_;
    std::mutex cacheLock_;
    std::map<std::string, std::vector<uint8_t>> dataCache_;
};
