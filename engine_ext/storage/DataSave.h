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

/// All storage spaces of the program. Any thread may call everything.
class DataSave {
public:
    /// Made on first use, when the platform's writable folder must be known, and destroyed at process exit.
    static DataSave* getInstance();
    /// Whether the calling thread is just making one, and so must not ask for it.
    static bool isBeingMade();

    /// Opens the default spaces, puts their folders in front of the engine's search paths and converts old
    /// data when the package asks for it. The program uses getInstance(); this is for tests. Throws
    /// std::filesystem::filesystem_error when the folders cannot be made.
    DataSave();
    virtual ~DataSave();

    /// The space of that name, opened on first use; "" names the default one. `cryptKey` matters only to the
    /// call that opens it.
    std::shared_ptr<DataSaveSpace> SyncSpace(const std::string& name = {}, const std::string& cryptKey = {});
    std::shared_ptr<DataSaveSpace> InsyncSpace(const std::string& name = {},
                                               const std::string& cryptKey = {});

    std::string getSyncDir() const;

    /// Where the program's files go, ending in "/": the folder of the default sync space, or the platform's
    /// writable folder as long as old data has not been converted.
    std::string getWritablePath() const;
    /// The same for files that never leave the device.
    std::string getInsyncPath() const;

    // ---- Data of versions without spaces

    /// Moves the files of the platform's writable folder into the default spaces, once in the life of an
    /// installation; `force` does it again and whatever the configuration says. All files move or none.
    void tryConvertOldData(const DataSyncConfig& config, bool force);
    void _convertOldData(const DataSyncConfig& config);

    /// Store one converted value in the default space that its key belongs to.
    void convertKVInt(const std::string& key, int32_t value);
    void convertKVBool(const std::string& key, bool value);
    void convertKVFloat(const std::string& key, float value);
    void convertKVDouble(const std::string& key, double value);
    void convertKVString(const std::string& key, const std::string& value);
    /// Whether the key's value stays on this device.
    bool _checkOldKVNoNeedSync(const std::string& key) const;

    // ---- Taking the sync spaces to another device

    /// All sync spaces as one archive. False before old data has been converted, and when packing fails.
    std::pair<bool, std::string> getSyncData();
    /// Unpacks such an archive for commitSyncData(). False, with nothing left of it, when it is not sound.
    bool loadSyncData(std::string_view archive);
    /// Replaces all sync spaces by the unpacked ones. Spaces held from before read and store nothing more;
    /// ask for them again. False, with the old data in place, when there is nothing unpacked or it cannot be
    /// moved.
    bool commitSyncData();

protected:
    /// Old keys whose values stay on this device, and regular expressions that find more of them.
    std::unordered_set<std::string> noSyncKeys_;
    std::vector<std::string> noSyncKeyPatterns_;

private:
    /// The open spaces of one kind.
    struct Spaces {
        const bool areSync;
        std::shared_ptr<DataSaveSpace> defaultSpace;
        std::unordered_map<std::string, std::shared_ptr<DataSaveSpace>> open;
        /// Every name that was ever opened; also kept in the default space.
        std::vector<std::string> names;
    };

    void openDefaultSpace(Spaces* spaces);
    void rememberName(Spaces* spaces, const std::string& name);
    std::shared_ptr<DataSaveSpace> findOrOpen(Spaces* spaces, const std::string& name,
                                              const std::string& cryptKey);
    std::shared_ptr<DataSaveSpace> spaceOfOldKey(const std::string& key);
    void moveOldFiles(const DataSyncConfig& config);

    /// Guards the two below. Nothing that may ask for a writable path is called under it.
    mutable std::mutex mutex_;
    Spaces sync_{true, {}, {}, {}};
    Spaces local_{false, {}, {}, {}};

    std::atomic<bool> oldDataConverted_ = false;
    /// A conversion has started in this process.
    std::atomic<bool> converting_ = false;
};
