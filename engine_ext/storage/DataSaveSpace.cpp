#include "engine_ext/storage/DataSaveSpace.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine_ext/storage/Base64Text.h"
#include "engine_ext/storage/Utils.h"
#include "kvstore/Store.h"

namespace fs = std::filesystem;

namespace {

engine::FileUtils& files() {
    return *engine::FileUtils::getInstance();
}

std::string generateFinalSpaceName(const std::string& name, bool sync) {
    return (sync ? "_sync_" : "_local_") + name;
}

constexpr const char* valuesFolder = "mmkv";
constexpr const char* filesFolder = "document";

fs::path folderOfKind(bool sync) {
    return sync ? Utils::getSyncDir() : Utils::getLocalDir();
}

std::string generateMMKVFilePath(const std::string& name, bool sync) {
    return folderOfKind(sync) / valuesFolder / name;
}

std::string generateDocumentFilePath(const std::string& name, bool sync) {
    return folderOfKind(sync) / filesFolder / name;
}

/// Returns whether the folder is readable and contains only subfolders.
bool hasOnlyFolders(const fs::path& folder) {
    std::error_code error;
    const fs::directory_iterator entries(folder, error);
    return !error && std::all_of(begin(entries), end(entries),
                                 [](const fs::directory_entry& entry) { return entry.is_directory(); });
}

bool readWholeFile(const std::string& path, std::string* content) {
    std::vector<uint8_t> data;
    if (files().getContents(path, &data) != engine::FileUtils::Status::OK)
        return false;
    content->assign(data.begin(), data.end());
    return true;
}

}  // namespace

DataSaveSpace::DataSaveSpace(const std::string& name, bool sync) : DataSaveSpace(name, {}, sync) {}

DataSaveSpace::DataSaveSpace(const std::string& name, const std::string& cryptKey, bool sync)
    : spaceId_(generateFinalSpaceName(name, sync)),
      mmkvDir_(generateMMKVFilePath(name, sync)),
      documentDir_(generateDocumentFilePath(name, sync)),
      mmkv_(kv::Store::open(spaceId_, mmkvDir_, cryptKey)) {
    if (!mmkv_)
        engine::log("storage: the values of \"%s\" cannot be opened", spaceId_.c_str());
    std::error_code error;
    fs::create_directories(documentDir_, error);
    // The values can be read even if a full disk has no room for the folder.
    if (error == std::errc::no_space_on_device)
        return;
    for (const fs::directory_entry& entry : fs::directory_iterator(documentDir_)) {
        if (entry.is_regular_file(error))
            fileNames_.insert(entry.path().filename());
    }
}

bool DataSaveSpace::canOpenIn(const std::string& syncFolder, const std::string& name) {
    const fs::path folder = syncFolder;
    if (!hasOnlyFolders(folder / valuesFolder) || !hasOnlyFolders(folder / filesFolder) ||
        !fs::exists(folder / valuesFolder / name))
        return false;
    kv::Store* const store =
        kv::Store::open(generateFinalSpaceName(name, true), folder / valuesFolder / name);
    if (store)
        store->close();
    return store != nullptr;
}

template <typename Result, typename Access>
Result DataSaveSpace::withStore(Result withoutStore, Access access) const {
    const std::shared_lock lock(useMutex_);
    return mmkv_ ? access(*mmkv_) : withoutStore;
}

template <typename T>
T DataSaveSpace::get(T (kv::Store::*getter)(std::string_view, T, bool*) const, std::string_view key,
                     T fallback, bool* found) const {
    if (found)
        *found = false;
    return withStore(fallback, [&](const kv::Store& store) { return (store.*getter)(key, fallback, found); });
}

bool DataSaveSpace::getBoolForKey(std::string_view key, bool fallback, bool* found) const {
    return get(&kv::Store::getBool, key, fallback, found);
}

int32_t DataSaveSpace::getIntegerForKey(std::string_view key, int32_t fallback, bool* found) const {
    return get(&kv::Store::getInt32, key, fallback, found);
}

int64_t DataSaveSpace::getInt64ForKey(std::string_view key, int64_t fallback, bool* found) const {
    return get(&kv::Store::getInt64, key, fallback, found);
}

float DataSaveSpace::getFloatForKey(std::string_view key, float fallback, bool* found) const {
    return get(&kv::Store::getFloat, key, fallback, found);
}

double DataSaveSpace::getDoubleForKey(std::string_view key, double fallback, bool* found) const {
    return get(&kv::Store::getDouble, key, fallback, found);
}

std::string DataSaveSpace::getStringForKey(std::string_view key, const std::string& fallback,
                                           bool* found) const {
    std::string value = fallback;
    const bool wasFound =
        withStore(false, [&](const kv::Store& store) { return store.readString(key, value); });
    if (found)
        *found = wasFound;
    return value;
}

std::vector<std::string> DataSaveSpace::getVectorForKey(std::string_view key,
                                                        const std::vector<std::string>& fallback,
                                                        bool* found) const {
    if (found)
        *found = false;
    return withStore(fallback,
                     [&](const kv::Store& store) { return store.getStrings(key, fallback, found); });
}

std::vector<uint8_t> DataSaveSpace::getDataForKey(std::string_view key, const std::string& fallback,
                                                  bool* found) const {
    return base64::decode_into(getStringForKey(key, fallback, found));
}

bool DataSaveSpace::setBoolForKey(std::string_view key, bool value) {
    return withStore(false, [&](kv::Store& store) { return store.setBool(key, value); });
}

bool DataSaveSpace::setIntegerForKey(std::string_view key, int32_t value) {
    return withStore(false, [&](kv::Store& store) { return store.setInt32(key, value); });
}

bool DataSaveSpace::setInt64ForKey(std::string_view key, int64_t value) {
    return withStore(false, [&](kv::Store& store) { return store.setInt64(key, value); });
}

bool DataSaveSpace::setFloatForKey(std::string_view key, float value) {
    return withStore(false, [&](kv::Store& store) { return store.setFloat(key, value); });
}

bool DataSaveSpace::setDoubleForKey(std::string_view key, double value) {
    return withStore(false, [&](kv::Store& store) { return store.setDouble(key, value); });
}

bool DataSaveSpace::setStringForKey(std::string_view key, std::string_view value) {
    return withStore(false, [&](kv::Store& store) { return store.setString(key, value); });
}

bool DataSaveSpace::setVectorForKey(std::string_view key, const std::vector<std::string>& value) {
    return withStore(false, [&](kv::Store& store) { return store.setStrings(key, value); });
}

bool DataSaveSpace::setDataForKey(std::string_view key, std::string_view bytes) {
    const auto* const begin = reinterpret_cast<const uint8_t*>(bytes.data());
    return setStringForKey(key, base64::encode_into(begin, begin + bytes.size()));
}

bool DataSaveSpace::removeKey(std::string_view key) {
    return withStore(false, [&](kv::Store& store) { return store.remove(key); });
}

kv::Store* DataSaveSpace::getMMKV() const {
    const std::shared_lock lock(useMutex_);
    return mmkv_;
}

void DataSaveSpace::flush() {
    requests_.finishAll();
    withStore(false, [](kv::Store& store) { return store.flush(); });
}

void DataSaveSpace::close() {
    const std::unique_lock lock(useMutex_);
    isClosed_ = true;
    requests_.finishAll();
    if (mmkv_)
        mmkv_->close();
    mmkv_ = nullptr;
}

bool DataSaveSpace::backupMMKV() const {
    return kv::Store::backup(spaceId_, mmkvDir_ + "/backup", mmkvDir_);
}

bool DataSaveSpace::restoreMMKV() {
    return kv::Store::restore(spaceId_, mmkvDir_ + "/backup", mmkvDir_);
}

std::string DataSaveSpace::getWritablePath() const {
    return documentDir_.ends_with('/') ? documentDir_ : documentDir_ + "/";
}

void DataSaveSpace::addSearchPath(bool front) const {
    files().addSearchPath(documentDir_, front);
}

std::string DataSaveSpace::pathOf(const std::string& name) const {
    return getWritablePath() + name;
}

void DataSaveSpace::listFile(const std::string& name) {
    const std::lock_guard lock(fileNamesMutex_);
    fileNames_.insert(name);
}

bool DataSaveSpace::withFile(const std::string& name,
                             const std::function<bool(const std::string& path)>& access) const {
    const std::shared_lock lock(useMutex_);
    if (isClosed_)
        return false;
    requests_.finish(name);
    return access(pathOf(name));
}

void DataSaveSpace::inBackground(const std::string& name, std::function<void()> work,
                                 std::function<void()> report) const {
    const std::shared_lock lock(useMutex_);
    if (isClosed_)
        work = [] {};
    requests_.add(name, std::move(work), std::move(report));
}

bool DataSaveSpace::persistFile(const std::string& name, std::string_view content) {
    return withFile(name, [&](const std::string& path) {
        if (!files().writeStringToFile(content, path))
            return false;
        listFile(name);
        return true;
    });
}

bool DataSaveSpace::persistFile(const std::string& name, std::string content, WriteCallback done) {
    listFile(name);
    const auto written = std::make_shared<bool>(false);
    inBackground(
        name,
        [path = pathOf(name), content = std::move(content), written] {
            *written = files().writeStringToFile(content, path);
        },
        [done = std::move(done), written] {
            if (done)
                done(*written);
        });
    return true;
}

bool DataSaveSpace::readFile(const std::string& name, std::string* content) const {
    return withFile(name, [&](const std::string& path) { return readWholeFile(path, content); });
}

bool DataSaveSpace::readFile(const std::string& name, ReadCallback done) const {
    const auto content = std::make_shared<std::string>();
    inBackground(
        name, [path = pathOf(name), content] { readWholeFile(path, content.get()); },
        [done = std::move(done), content] {
            if (done)
                done(*content);
        });
    return true;
}

bool DataSaveSpace::readPartialFile(const std::string& name, std::string* content, size_t position,
                                    size_t length) const {
    return withFile(name, [&](const std::string& path) {
        std::ifstream file(path, std::ios::binary);
        if (!file)
            return false;
        file.seekg(static_cast<std::streamoff>(position));
        content->assign(length, '\0');
        file.read(content->data(), static_cast<std::streamsize>(length));
        return file.good();
    });
}

bool DataSaveSpace::removeFile(const std::string& name) {
    return withFile(name, [](const std::string& path) { return files().removeFile(path); });
}

std::set<std::string> DataSaveSpace::listAllFiles() const {
    const std::lock_guard lock(fileNamesMutex_);
    return fileNames_;
}
