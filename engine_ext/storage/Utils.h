#pragma once

#include <set>
#include <string>
#include <string_view>

/// Where the storage spaces lie below the platform's writable folder, and the archives that they travel in.
class Utils {
public:
    static std::string getRootDir();
    /// All sync spaces.
    static std::string getSyncDir();
    /// All local spaces.
    static std::string getLocalDir();
    /// An imported sync folder that waits for its commit. What lies here is whole.
    static std::string getSyncTempDir();
    /// The sync folder that a commit has replaced; it is deleted in the background.
    static std::string getDropedDir();

    /// The folder as a zip archive, without the files whose bare names are listed. Empty when the archive
    /// cannot be finished; throws std::runtime_error when something cannot be added to it.
    static std::string compress_folder_to_string(const std::string& folder,
                                                 const std::set<std::string>& excludedNames = {});

    /// Unpacks a zip archive. Stops with false at the first entry that is damaged, cannot be written or would
    /// leave the folder; what came before it stays.
    static bool extract_zip_from_string(std::string_view archive, const std::string& folder);
};
