/*
 * Opens the default spaces, hands out named ones, moves old files into them and exchanges the sync
 * folder with other devices. An import has two steps: loadSyncData() unpacks an archive beside the
 * live data, and commitSyncData() closes the sync spaces, swaps the folders and opens the default
 * space again. The replaced folder is deleted in the background. mutex_ guards the open spaces and
 * importMutex() the import folders; code that needs both locks importMutex() first.
 */
#include "engine_ext/storage/DataSave.h"

#include <algorithm>
#include <filesystem>
#include <regex>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/schedule/StartThread.h"
#include "engine_ext/storage/OldFiles.h"
#include "engine_ext/storage/Utils.h"
#include "kvstore/Store.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* defaultName = "rodad_data_default";
constexpr const char* namesKey = "__kivradata__all_space__";
// Stored in the default local space, which a commit does not touch, so an imported save cannot
// change whether this device counts as converted.
constexpr const char* convertedKey = "old_data_converted";
constexpr const char* configFile = "data_sync_config.json";

std::string originFolder() {
    return engine::FileUtils::getInstance()->getOriginWritablePath();
}

/// Returns the mutex that must be locked to move, fill or delete the folders of an import. It is never
/// destroyed, because the background deletion may still be running at process exit.
std::mutex& importMutex() {
    static std::mutex& mutex = *new std::mutex;
    return mutex;
}

/// Restores the old sync folder if the process was killed in the middle of a commit, when that folder had
/// been renamed but not yet replaced.
void undoKilledCommit() {
    std::error_code error;
    // If the sync folder exists, there is nothing to undo, and a dropped folder is merely waiting
    // to be deleted.
    if (!fs::exists(Utils::getSyncDir(), error) && fs::exists(Utils::getDropedDir(), error))
        fs::rename(Utils::getDropedDir(), Utils::getSyncDir(), error);
}

void _startCleanDropedData() {
    // The thread gets its own copy of the path and uses no DataSave member, so it may outlive the
    // object. When started by a commit, it waits until that commit releases the mutex.
    engine::startThread([dropped = Utils::getDropedDir()] {
        const std::lock_guard lock(importMutex());
        std::error_code error;
        fs::remove_all(dropped, error);
    });
}

/// Replaces the sync folder with the imported one. On failure, restores the old folder and returns false.
bool replaceSyncFolder() {
    constexpr int attempts = 3;
    const std::string sync = Utils::getSyncDir();
    const std::string dropped = Utils::getDropedDir();
    std::error_code error;
    // A folder cannot be renamed onto one that still has files in it, so leftovers must go first.
    fs::remove_all(dropped, error);
    fs::rename(sync, dropped, error);
    if (error)
        return false;
    fs::rename(Utils::getSyncTempDir(), sync, error);
    if (!error)
        return true;
    // The old data now exists only in the dropped folder, so the way back is tried up to three
    // times. The result is false even if this works, because the import did not take effect.
    for (int i = 0; i < attempts && error; i++)
        fs::rename(dropped, sync, error);
    return false;
}

/// True while this thread is inside the DataSave constructor.
thread_local bool beingMade = false;

// Clears the flag even if the constructor throws.
struct Making {
    Making() { beingMade = true; }
    Making(const Making&) = delete;
    ~Making() { beingMade = false; }
};

}  // namespace

DataSave* DataSave::getInstance() {
    // Other threads wait here during construction. A nested call from the constructor's own thread
    // would be undefined behavior, so such code must ask isBeingMade() first.
    static DataSave instance;
    return &instance;
}

bool DataSave::isBeingMade() {
    return beingMade;
}

DataSave::DataSave() {
    const Making making;
    kv::initialize(Utils::getRootDir());
    // This must precede the cleanup below, which would otherwise delete the only copy of the save,
    // and the opening of the sync space, which must find the restored folder.
    undoKilledCommit();
    openDefaultSpace(&local_);
    openDefaultSpace(&sync_);
    // They come after the package, because a restored backup can bring files of any name.
    sync_.defaultSpace->addSearchPath(false);
    local_.defaultSpace->addSearchPath(false);
    _startCleanDropedData();
    oldDataConverted_ = local_.defaultSpace->getBoolForKey(convertedKey);
    const engine::FileUtils& files = *engine::FileUtils::getInstance();
    if (files.isRegularFile(configFile))
        tryConvertOldData(DataSyncConfig(files.getStringFromFile(configFile)), false);
}

DataSave::~DataSave() = default;

// Takes no lock: the constructor has no rivals yet, and commitSyncData() already holds mutex_.
void DataSave::openDefaultSpace(Spaces* spaces) {
    spaces->defaultSpace = std::make_shared<DataSaveSpace>(defaultName, spaces->areSync);
    spaces->open.emplace(defaultName, spaces->defaultSpace);
    // The list comes from storage, so after a commit it holds the names from the imported save.
    spaces->names = spaces->defaultSpace->getVectorForKey(namesKey);
    rememberName(spaces, defaultName);
}

void DataSave::rememberName(Spaces* spaces, const std::string& name) {
    if (std::find(spaces->names.begin(), spaces->names.end(), name) != spaces->names.end())
        return;
    spaces->names.push_back(name);
    spaces->defaultSpace->setVectorForKey(namesKey, spaces->names);
}

std::shared_ptr<DataSaveSpace> DataSave::findOrOpen(Spaces* spaces, const std::string& name,
                                                    const std::string& cryptKey) {
    // Held from the search to the insertion, so two threads cannot open the same space twice.
    const std::lock_guard lock(mutex_);
    if (name.empty())
        return spaces->defaultSpace;
    // The default space is in this map too, so its full name and an empty name give the same
    // object.
    if (const auto open = spaces->open.find(name); open != spaces->open.end())
        return open->second;
    const auto space = std::make_shared<DataSaveSpace>(name, cryptKey, spaces->areSync);
    spaces->open.emplace(name, space);
    rememberName(spaces, name);
    return space;
}

std::shared_ptr<DataSaveSpace> DataSave::SyncSpace(const std::string& name, const std::string& cryptKey) {
    return findOrOpen(&sync_, name, cryptKey);
}

std::shared_ptr<DataSaveSpace> DataSave::InsyncSpace(const std::string& name, const std::string& cryptKey) {
    return findOrOpen(&local_, name, cryptKey);
}

std::string DataSave::getWritablePath() const {
    if (!oldDataConverted_)
        return originFolder();
    // A commit replaces defaultSpace, so it may be read only under the lock. The conversion flag
    // is atomic and needs none.
    const std::lock_guard lock(mutex_);
    return sync_.defaultSpace->getWritablePath();
}

std::string DataSave::getInsyncPath() const {
    if (!oldDataConverted_)
        return originFolder();
    const std::lock_guard lock(mutex_);
    return local_.defaultSpace->getWritablePath();
}

void DataSave::tryConvertOldData(const DataSyncConfig& config, bool force) {
    if (force || (config.enableOldDataConvert && !oldDataConverted_))
        _convertOldData(config);
}

void DataSave::_convertOldData(const DataSyncConfig& config) {
    // exchange() returns the previous value, so one caller gets false and proceeds, while others
    // return at once without waiting for the result.
    if (converting_.exchange(true, std::memory_order_acq_rel))
        return;
    try {
        moveOldFiles(config);
    } catch (const std::exception& error) {
        engine::log("storage: old data stays where it is: %s", error.what());
        // Allows another attempt. After a success the flag stays set, which also stops forced
        // calls.
        converting_.store(false, std::memory_order_release);
    }
}

void DataSave::moveOldFiles(const DataSyncConfig& config) {
    // The files of a later build must stay where they are, too, if this one cannot read its values.
    if (!InsyncSpace()->getMMKV())
        throw std::runtime_error("there is no local space to note the conversion in");
    const std::string oldFolder = originFolder();
    const std::string localFolder = InsyncSpace()->getWritablePath();
    const std::string syncFolder = SyncSpace()->getWritablePath();

    FileMoves moves;
    for (const std::string& name : listOldFiles(oldFolder))
        moves.move(oldFolder + name, (config.staysOnDevice(name) ? localFolder : syncFolder) + name);
    // The note is written before keep(), so a failure throws while the moves are not yet final.
    if (!InsyncSpace()->setBoolForKey(convertedKey, true))
        throw std::runtime_error("the conversion cannot be noted");
    moves.keep();
    // Set only now, so that the path getters name the new folders once the files are there.
    oldDataConverted_ = true;
    engine::FileUtils::getInstance()->purgeCachedEntries();
}

bool DataSave::_checkOldKVNoNeedSync(const std::string& key) const {
    return noSyncKeys_.contains(key) || std::any_of(noSyncKeyPatterns_.begin(), noSyncKeyPatterns_.end(),
                                                    [&key](const std::string& pattern) {
                                                        // A pattern may match anywhere in the key: "coin"
                                                        // also covers "my_coin_count". Matching the whole
                                                        // key takes "^" and "$". A malformed pattern throws
                                                        // std::regex_error.
                                                        return std::regex_search(key, std::regex(pattern));
                                                    });
}

std::shared_ptr<DataSaveSpace> DataSave::spaceOfOldKey(const std::string& key) {
    return _checkOldKVNoNeedSync(key) ? InsyncSpace() : SyncSpace();
}

void DataSave::convertKVInt(const std::string& key, int32_t value) {
    spaceOfOldKey(key)->setIntegerForKey(key, value);
}

void DataSave::convertKVBool(const std::string& key, bool value) {
    spaceOfOldKey(key)->setBoolForKey(key, value);
}

void DataSave::convertKVFloat(const std::string& key, float value) {
    spaceOfOldKey(key)->setFloatForKey(key, value);
}

void DataSave::convertKVDouble(const std::string& key, double value) {
    spaceOfOldKey(key)->setDoubleForKey(key, value);
}

void DataSave::convertKVString(const std::string& key, const std::string& value) {
    spaceOfOldKey(key)->setStringForKey(key, value);
}

std::pair<bool, std::string> DataSave::getSyncData() {
    const std::lock_guard lock(mutex_);
    // Values not yet written out would be missing from the archive.
    for (const auto& [name, space] : sync_.open)
        space->flush();
    if (!oldDataConverted_) {
        engine::log("storage: no save is exported until \"enableOldDataConvert\" has moved the game's files");
        return {false, {}};
    }
    std::string archive = Utils::compress_folder_to_string(Utils::getSyncDir());
    // Must be read before the archive is moved from. An empty archive means that packing failed.
    const bool packed = !archive.empty();
    return {packed, std::move(archive)};
}

bool DataSave::loadSyncData(std::string_view archive) {
    const std::lock_guard lock(importMutex());
    const std::string imported = Utils::getSyncTempDir();
    const std::string unfinished = imported + ".unfinished";
    std::error_code error;
    // An earlier import that was never committed is discarded here, so it cannot be committed
    // after a failed load.
    for (const std::string& folder : {Utils::getDropedDir(), imported, unfinished})
        fs::remove_all(folder, error);

    // Unpacking uses a separate name, and the folder gets its final one only when it is complete
    // and its default space opens. An import cut short is therefore never taken for a finished
    // one.
    const bool unpacked = Utils::extract_zip_from_string(archive, unfinished) &&
                          DataSaveSpace::canOpenIn(unfinished, defaultName);
    if (unpacked)
        fs::rename(unfinished, imported, error);
    else
        fs::remove_all(unfinished, error);
    return unpacked && !error;
}

bool DataSave::commitSyncData() {
    const std::lock_guard importLock(importMutex());
    std::error_code error;
    // A successful commit renames this folder away, so a second commit without a new load returns
    // false.
    if (!fs::is_directory(Utils::getSyncTempDir(), error))
        return false;
    bool committed;
    {
        const std::lock_guard lock(mutex_);
        // The spaces must be closed before their folder moves. Objects that the game still holds
        // stay closed.
        for (const auto& [name, space] : sync_.open)
            space->close();
        committed = replaceSyncFolder();
        sync_.open.clear();
        // Also needed after a failure, because the old spaces were closed above.
        openDefaultSpace(&sync_);
    }
    // Runs after mutex_ is released, because code that asks for a writable path would lock it
    // again and hang.
    engine::FileUtils::getInstance()->purgeCachedEntries();
    // After a failure the dropped folder may still hold the old save, so it is not deleted.
    if (committed)
        _startCleanDropedData();
    return committed;
}
