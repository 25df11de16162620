#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/label/FreeTypeGlyphSource.h"

namespace engine {

/// Draws the letters of font files on other threads, one for each file. Such a file may come from a server,
/// and some hundred bytes can describe a letter that takes minutes, or a text that never ends. Nothing can
/// stop the font libraries then, so the game waits for them only for a short time, and shows the text once it
/// is there. Installed fonts are drawn at once.
///
/// The source must outlive its fonts. Main thread only.
class BackgroundFonts : public GlyphSource {
public:
    BackgroundFonts();
    ~BackgroundFonts() override;

    /// Returns null, too, if the file cannot be opened in time.
    std::unique_ptr<GlyphFont> openFile(const std::string& path, float size, int outlineSize) override;
    std::unique_ptr<GlyphFont> openSystemFont(const std::string& name, float size, int outlineSize) override;

    class Reader;

private:
    /// Returns the thread that reads a file.
    std::shared_ptr<Reader> findReader(const std::string& path);

    FreeTypeGlyphSource installed_;
    /// By the full path of the file. One that is still busy is kept for the next user of its file, so that no
    /// file ever keeps two threads busy.
    std::map<std::string, std::shared_ptr<Reader>> readers_;
};

}  // namespace engine
