#pragma once

#include <string>

namespace engine {

/// Interface to the layer that merges a screen's images into a few textures at run time. Labels use it to
/// find the merged version of a bitmap font.
class FontMerger {
public:
    virtual ~FontMerger() = default;

    /// Returns the font file that replaces `fontFile` in the merge area and has all the glyphs of `text`.
    /// Returns `fontFile` itself if there is none.
    virtual std::string findFont(const std::string& mergeId, const std::string& fontFile,
                                 const std::string& text) = 0;
    /// Loads the merge area's sprite sheets that contain `picture`, if there are any. Called when no sprite
    /// frame has the name of a font's atlas page.
    virtual void loadPage(const std::string& mergeId, const std::string& picture) = 0;

    /// Installs `merger` without taking ownership. Null uninstalls it.
    static void install(FontMerger* merger) { installed_ = merger; }
    /// Returns the installed merger, or null if there is none.
    static FontMerger* installed() { return installed_; }

private:
    static inline FontMerger* installed_ = nullptr;
};

}  // namespace engine
