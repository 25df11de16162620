#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

/// Writes a package whose files have scrambled names and enciphered contents, with the manifest that leads to
/// them. For tests and for packing, not for the game.
class PackageWriter {
public:
    /// `folder` is the package's root, and `packageName` that of the application which will read it.
    PackageWriter(const std::string& folder, const std::string& packageName);

    // Each answers whether the file was written. `path` is the one under which the game asks for it.

    bool addFile(const std::string& path, std::string_view content);
    /// Music is deciphered to a file of its own at the game's start.
    bool addMusic(const std::string& path, std::string_view content);
    /// Notes a sound bank, which stays as it is.
    void addBank(const std::string& path) { banks_.push_back(path); }

    /// Last of all.
    bool writeManifest() const;

    /// The stored file of `path`, relative to the package's root.
    static std::string storedName(const std::string& path);

private:
    bool writeEnciphered(const std::string& name, std::string_view content) const;

    const std::string folder_;
    const std::string packageName_;
    std::set<std::string> files_;
    std::set<std::string> music_;
    std::vector<std::string> banks_;
};
