#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/label/GlyphSource.h"

namespace engine {

/// Renders glyphs from font files, both the game's own and those installed on the system.
class FreeTypeGlyphSource : public GlyphSource {
public:
    /// Looks for system fonts in those folders, and skips folders that are missing. Texts in fonts from a
    /// server may take `letterTime` microseconds of processor time at once.
    explicit FreeTypeGlyphSource(std::vector<std::string> fontFolders = {"/system/fonts", "/usr/share/fonts",
                                                                         "/usr/local/share/fonts"},
                                 int64_t letterTime = 2'000'000);
    ~FreeTypeGlyphSource() override;

    std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) override;
    std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size, int outlineSize) override;

    struct Library;

private:
    // Shared with the fonts, which may outlive the source.
    std::shared_ptr<Library> library_;
};

}  // namespace engine
