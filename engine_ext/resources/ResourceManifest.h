#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

/// Lists the names that a package stores its files under, and which of those files are encrypted.
struct ResourceManifest {
    struct Entry {
        /// The stored file, relative to the package's root.
        std::string fileName;
        /// For music, the name (without folders) of the decrypted file that the audio player reads. Empty for
        /// all other files.
        std::string musicName;
    };

    /// Parses the decrypted JSON. Returns nullopt if it is not a JSON object. Entries without a valid file
    /// name are skipped.
    static std::optional<ResourceManifest> parse(std::string_view json);

    /// The entries, keyed by the path that the game requests.
    std::unordered_map<std::string, Entry> paths;
    /// The stored files whose contents are encrypted.
    std::unordered_set<std::string> enciphered;
    /// File names of the sound banks.
    std::vector<std::string> banks;
};
