#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine_ext/storage/DataSaveSpace.h"
#include "engine_ext/storage/DataSyncConfig.h"

/// Manages all storage spaces (see DataSaveSpace). Sync spaces can be transferred to another device; local
/// spaces, which the method names call "insync", stay on this one. All methods are thread-safe.
class DataSave {
public:
    /// Returns the singleton. It is created on first use and destroyed at process exit. The platform's
    /// writable folder must be known before the first call.
    static DataSave* getInstance();
    /// Returns true while the calling thread is inside the constructor, when it must not call getInstance().
    static bool isBeingMade();

    /// Opens the default spaces, adds their folders to the end of the engine's search paths, and converts old
    /// data if the package's configuration asks for it. Throws std::filesystem::filesystem_error if the
    /// folders cannot be created. Public for tests; the game uses getInstance().
    DataSave();
    virtual ~DataSave();

    /// These return the sync or local space with the given name, opening it on first use. An empty name
    /// selects the default space. `cryptKey` is used only by the call that opens the space.
    std::shared_ptr<DataSaveSpace> SyncSpace(const std::string& name = {}, const std::string& cryptKey = {});
    std::shared_ptr<DataSaveSpace> InsyncSpace(const std::string& name = {},
                                               const std::string& cryptKey = {});

    /// Returns the folder for the game's files, ending in "/". This is the folder of the default sync space,
    /// or the platform's writable folder if old data has not been converted yet.
    std::string getWritablePath() const;
    /// Works like getWritablePath(), but uses the default local space, for files that never leave the device.
    std::string getInsyncPath() const;

    // ---- Converting data from app versions that had no storage spaces

    /// Moves the files in the platform's writable folder into the default spaces, once per installation and
    /// only if `config` enables it. `force` skips both checks, but a conversion never succeeds twice in one
    /// process. Either all files are moved or none.
    void tryConvertOldData(const DataSyncConfig& config, bool force);
    void _convertOldData(const DataSyncConfig& config);

    /// These store a converted value in the default local or sync space, depending on its key.
    void convertKVInt(const std::string& key, int32_t value);
    void convertKVBool(const std::string& key, bool value);
    void convertKVFloat(const std::string& key, float value);
    void convertKVDouble(const std::string& key, double value);
    void convertKVString(const std::string& key, const std::string& value);
    /// Returns whether the key's value must stay on this device.
    bool _checkOldKVNoNeedSync(const std::string& key) const;

    // ---- Transferring the sync spaces to another device

    /// Packs all sync spaces into a zip archive and returns a success flag and the archive. The flag is false
    /// if old data has not been converted yet or the archive cannot be finished. Throws std::runtime_error if
    /// a file cannot be added.
    std::pair<bool, std::string> getSyncData();
    /// Unpacks an archive from getSyncData(), ready for commitSyncData(). Returns false and removes the
    /// unpacked files if the archive is invalid.
    bool loadSyncData(std::string_view archive);
    /// Replaces all sync spaces with the unpacked ones, after everything has been written that was requested
    /// before. Sync spaces obtained before this call can no longer read or store anything and must be
    /// requested again. What the game has read from them is out of date, so it should start anew. Returns
    /// false and keeps the old data if nothing was unpacked or the folders cannot be moved.
    bool commitSyncData();

protected:
    /// The old keys whose values stay on this device, and regular expressions that match further such keys.
    std::unordered_set<std::string> noSyncKeys_;
    std::vector<std::string> noSyncKeyPatterns_;

private:
    /// The open spaces of one kind, either sync or local.
    struct Spaces {
        const bool areSync;
        std::shared_ptr<DataSaveSpace> defaultSpace;
        std::unordered_map<std::string, std::shared_ptr<DataSaveSpace>> open;
        /// The names of all spaces that were ever opened. The list is also saved in the default space.
        std::vector<std::string> names;
    };

    void openDefaultSpace(Spaces* spaces);
    void rememberName(Spaces* spaces, const std::string& name);
    std::shared_ptr<DataSaveSpace> findOrOpen(Spaces* spaces, const std::string& name,
                                              const std::string& cryptKey);
    std::shared_ptr<DataSaveSpace> spaceOfOldKey(const std::string& key);
    void moveOldFiles(const DataSyncConfig& config);

    /// Guards sync_ and local_. Code that may request a writable path must not run while this is locked.
    mutable std::mutex mutex_;
    Spaces sync_{true, {}, {}, {}};
    Spaces local_{false, {}, {}, {}};

    std::atomic<bool> oldDataConverted_ = false;
    /// True once a conversion has started in this process. It is reset only if the conversion fails.
    std::atomic<bool> converting_ = false;
};
