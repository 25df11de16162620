#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/label/FreeTypeGlyphSource.h"

namespace engine {

/// Draws the letters of font files that have come from a server on other threads, one for each file. Some
/// hundred bytes can describe a letter that takes minutes, and nothing can stop the font libraries then. So
/// the game waits for two seconds at most, and shows the text without the letters that are not there by then.
/// The game's own fonts and installed ones are drawn at once.
///
/// The source must outlive its fonts. Main thread only.
class BackgroundFonts : public GlyphSource {
public:
    BackgroundFonts();
    ~BackgroundFonts() override;

    /// Returns null, too, if the file takes too long to open.
    std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) override;
    /// Opens the system's default font if the file takes too long to open.
    std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size, int outlineSize) override;

    class Reader;

private:
    using Opening = std::function<std::unique_ptr<GlyphFont>(FreeTypeGlyphSource&)>;
    std::unique_ptr<GlyphFont> open(const std::string& name, const Opening& opening);
    /// Returns the thread that reads a file.
    std::shared_ptr<Reader> findReader(const std::string& fullPath);

    FreeTypeGlyphSource direct_;
    /// By the full path of the file. One that is still busy is kept for the next user of its file, so that no
    /// file ever keeps two threads busy.
    std::map<std::string, std::shared_ptr<Reader>> readers_;
};

}  // namespace engine
