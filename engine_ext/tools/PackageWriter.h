#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

/// Writes a package with obfuscated file names and encrypted contents, along with the manifest that BigFile
/// needs to read it. Used by tests, not by the game.
class PackageWriter {
public:
    /// `folder` is the package's root. `packageName` is the package name of the application
    /// that will read it.
    PackageWriter(const std::string& folder, const std::string& packageName);

    // These return whether the file was written. `path` is the path that the game will request.

    bool addFile(const std::string& path, std::string_view content);
    /// Adds a music file. The manifest marks it as music instead of listing it as encrypted.
    bool addMusic(const std::string& path, std::string_view content);
    /// Lists a sound bank in the manifest. The bank is neither renamed nor encrypted.
    void addBank(const std::string& path) { banks_.push_back(path); }

    /// Writes the manifest. Call this after everything has been added.
    bool writeManifest() const;

    /// Returns the name that `path` is stored under, relative to the package's root.
    static std::string storedName(const std::string& path);

private:
    bool writeEnciphered(const std::string& name, std::string_view content) const;

    const std::string folder_;
    const std::string packageName_;
    std::set<std::string> files_;
    std::set<std::string> music_;
    std::vector<std::string> banks_;
};
