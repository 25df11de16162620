#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tests/tools/TemporaryFolder.h"
#include "tests/tools/TestColors.h"

/// A temporary folder that, for its lifetime, is the engine's only search path, so that the code under test
/// finds the files in it by name.
class TestAssets : public TemporaryFolder {
public:
    TestAssets();
    /// Restores the search paths and empties the engine's caches of sprite frames, textures and fonts.
    ~TestAssets();

    /// Saves a PNG file. `colorAt` is called with the x and y of each pixel, from the upper left corner.
    void paint(const std::string& name, int width, int height,
               const std::function<engine::Color4B(int, int)>& colorAt) const;

private:
    std::vector<std::string> previousSearchPaths_;
};
