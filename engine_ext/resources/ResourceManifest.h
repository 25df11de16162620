#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

/// Lists the names that a package stores its files under, and which of those files are encrypted.
struct ResourceManifest {
    /// Parses the decrypted JSON. Returns nullopt if it is not a JSON object. Entries without a valid file
    /// name are skipped.
    static std::optional<ResourceManifest> parse(std::string_view json);

    /// The stored files, relative to the package's root, keyed by the path that the game requests.
    std::unordered_map<std::string, std::string> paths;
    /// The stored files whose contents are encrypted.
    std::unordered_set<std::string> enciphered;
    /// File names of the sound banks.
    std::vector<std::string> banks;
};
