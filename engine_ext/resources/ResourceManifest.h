#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

/// Says under which names a package keeps its files, and which of them are enciphered.
struct ResourceManifest {
    struct Entry {
        /// The stored file, relative to the package's root.
        std::string fileName;
        /// For music, which players read from a file of its own: that file's name, without folders. Else "".
        std::string musicName;
    };

    /// From its deciphered JSON text; none when it is not an object. Entries that name no file are left out.
    static std::optional<ResourceManifest> parse(std::string_view json);

    /// By the path under which the game asks for a file.
    std::unordered_map<std::string, Entry> paths;
    /// Stored files whose contents are enciphered.
    std::unordered_set<std::string> enciphered;
    /// File names of the sound banks.
    std::vector<std::string> banks;
};
