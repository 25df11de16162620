#pragma once

#include <set>
#include <string>
#include <string_view>

/// The paths of the storage spaces below the platform's writable folder, and helpers for the zip archives
/// that transfer them between devices.
class Utils {
public:
    static std::string getRootDir();
    /// Returns the folder that contains all sync spaces.
    static std::string getSyncDir();
    /// Returns the folder that contains all local spaces.
    static std::string getLocalDir();
    /// Returns the folder where imported sync data waits to be committed. If it exists, it is complete.
    static std::string getSyncTempDir();
    /// Returns the path that a commit moves the old sync folder to. That folder is deleted in the background.
    static std::string getDropedDir();

    /// Returns the folder packed as a zip archive, skipping files whose names (without folders) are in
    /// `excludedNames`. Returns an empty string if the archive cannot be finished. Throws std::runtime_error
    /// if an entry cannot be added.
    static std::string compress_folder_to_string(const std::string& folder,
                                                 const std::set<std::string>& excludedNames = {});

    /// Unpacks a zip archive into `folder`. Stops and returns false at the first entry that is damaged,
    /// cannot be written or would escape from the folder. Entries that were already unpacked are not removed.
    static bool extract_zip_from_string(std::string_view archive, const std::string& folder);
};
