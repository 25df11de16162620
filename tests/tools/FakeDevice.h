#pragma once

#include <string>
#include <vector>

#include "tests/tools/TemporaryFolder.h"

/// For its lifetime, gives the engine the storage of a newly installed app: an empty writable folder, and an
/// empty package behind "assets/". Both are subfolders of this temporary folder.
class FakeDevice : public TemporaryFolder {
public:
    FakeDevice();
    /// Resets the engine's writable path and asset root, and restores its search paths.
    ~FakeDevice();

    /// Returns the absolute path of the writable folder, ending in "/".
    std::string writablePath() const { return path("device/"); }
    /// Returns the absolute path of the folder behind "assets/", ending in "/".
    std::string packagePath() const { return path("package/"); }

private:
    std::vector<std::string> previousSearchPaths_;
};
