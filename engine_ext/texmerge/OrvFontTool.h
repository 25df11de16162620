#pragma once

#include <functional>
#include <string>

namespace mtp {

/// Makes bitmap fonts that hold only some characters of another one. They lie in the merge folder. Main
/// thread only.
class OrvFontTool {
public:
    /// Returns the singleton, which is created on first use and never destroyed. Creating it opens the merge
    /// folder.
    static OrvFontTool* getInstance();

    /// Makes the font file `newFontName`, a name without folders, from those of the UTF-8 `characters` that
    /// the bitmap font `fntFile` has. Its letters are drawn onto a new page, a PNG file with the same name.
    /// Earlier files with these names are replaced.
    ///
    /// Calls `done` exactly once, with true if both files were written. Returns false if it has already
    /// called it, because the font cannot be read or has none of the characters; otherwise the work goes on
    /// in the background, and `done` is called in a later frame.
    bool createUserLetterWithNewAtlasName(const std::string& fntFile, const std::string& newFontName,
                                          const std::string& characters, std::function<void(bool)> done);

private:
    OrvFontTool();
};

}  // namespace mtp
