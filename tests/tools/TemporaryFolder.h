#pragma once

#include <string>
#include <string_view>

/// An empty folder that no other test shares. It is deleted, with everything in it, when this object is
/// destroyed. Operations that fail throw, which fails the test.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    /// Returns the absolute path of the folder, ending in "/".
    const std::string& path() const { return path_; }
    /// Returns the absolute path of `name` in the folder. The file need not exist.
    std::string path(const std::string& name) const { return path_ + name; }

    /// Creates or replaces the file `name` and returns its absolute path. Missing subfolders are created.
    /// Here and below, `name` is relative to the folder or is an absolute path inside it.
    std::string write(const std::string& name, std::string_view bytes) const;
    /// Returns the content of the file `name`, which must exist.
    std::string read(const std::string& name) const;
    /// Creates the subfolder `name` with its parents and returns its absolute path, ending in "/".
    std::string makeFolder(const std::string& name) const;

private:
    std::string path_;
};
