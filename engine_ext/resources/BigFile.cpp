#include "engine_ext/resources/BigFile.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/java/JavaCall.h"
#include "engine_ext/resources/ResourceCipher.h"

namespace {

constexpr const char* manifestName = "bin/Data/mainData";

engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

}  // namespace

BigFile* BigFile::getInstance() {
    static BigFile* const instance = [] {
        BigFile* const made = new BigFile(false);
        if (made->isHunXiao())
            made->install();
        return made;
    }();
    return instance;
}

BigFile::BigFile(bool cacheEnabled) : cacheEnabled_(cacheEnabled) {
    setupPackName();
    if (!files().isRegularFile(manifestName))
        return;
    manifestPath_ = files().fullPathForFilename(manifestName);
    hunXiao_ = true;
    resourceRoot_ = manifestPath_.substr(0, manifestPath_.find(manifestName));
    setupConfFileRoot();
}

void BigFile::install() {
    inited_ = true;
    files().setRedirector(this);
}

void BigFile::setupPackName() {
    packageName_ = engine::java::callString(engine::java::engineHelperClass, "getPackageName");
}

void BigFile::setupConfFileRoot() {
    if (!hunXiao_)
        return;
    readManifest();
    files().purgeCachedEntries();
    // Earlier versions of the app have kept decrypted music there.
    files().removeDirectory(files().getWritablePath() + "_efx");
}

void BigFile::rc4_crypt(uint8_t* data, size_t length) const {
    applyResourceCipher(packageName_, data, length);
}

std::vector<uint8_t> BigFile::readDeciphered(const std::string& name) {
    const std::string fullPath = files().fullPathForFilename(name);
    std::vector<uint8_t> data = files().getDataFromFile(fullPath);
    const bool isPlainAlready = inited_ && needDecode(fullPath);
    if (!isPlainAlready)
        rc4_crypt(data.data(), data.size());
    return data;
}

void BigFile::readManifest() {
    const std::vector<uint8_t> data = readDeciphered(manifestPath_);
    const auto manifest = ResourceManifest::parse({reinterpret_cast<const char*>(data.data()), data.size()});
    if (manifest)
        manifest_ = *manifest;
    else
        engine::log("resources: the manifest \"%s\" cannot be read", manifestPath_.c_str());
}

void BigFile::decSingleFile(const std::string& source, const std::string& target) {
    const std::vector<uint8_t> data = readDeciphered(source);
    if (data.empty()) {
        engine::log("resources: there is nothing in \"%s\"", source.c_str());
        return;
    }
    files().writeDataToFile(data, target);
}

void BigFile::targetFileNameFromDirAndFile(std::string* directory, std::string* file) {
    const std::string path = *directory + *file;
    if (path.size() < engine::FileUtils::packagePrefix.size())
        return;
    const auto found = manifest_.paths.find(path.substr(engine::FileUtils::packagePrefix.size()));
    if (found == manifest_.paths.end())
        return;
    const std::string target = std::string(engine::FileUtils::packagePrefix) + found->second;
    *directory = engine::directoryOf(target);
    *file = engine::lastPathComponent(target);
}

bool BigFile::needDecode(const std::string& fullPath) {
    return fullPath.starts_with(resourceRoot_) &&
           manifest_.enciphered.contains(fullPath.substr(resourceRoot_.size()));
}

void BigFile::decode(const std::string& fullPath, std::vector<uint8_t>* data) {
    rc4_crypt(data->data(), data->size());
    saveDataToCache(fullPath, *data);
}

void BigFile::saveDataToCache(const std::string& fullPath, const std::vector<uint8_t>& data) {
    if (!cacheEnabled_)
        return;
    const std::lock_guard lock(cacheLock_);
    dataCache_[fullPath] = data;
}

bool BigFile::getDataFromCache(const std::string& fullPath, std::vector<uint8_t>* data) {
    if (!cacheEnabled_)
        return false;
    const std::lock_guard lock(cacheLock_);
    const auto found = dataCache_.find(fullPath);
    if (found == dataCache_.end())
        return false;
    *data = found->second;
    return true;
}

void BigFile::clearDataCache() {
    const std::lock_guard lock(cacheLock_);
    dataCache_.clear();
}
