#pragma once

#include <string>

namespace engine {

/// The layer that merges the pictures of a screen into few textures at run time. Bitmap fonts ask it for
/// their merged form.
class FontMerger {
public:
    virtual ~FontMerger() = default;

    /// The font file that stands for `fontFile` in the merge area and holds all letters of `text`; `fontFile`
    /// itself when there is none.
    virtual std::string findFont(const std::string& mergeId, const std::string& fontFile,
                                 const std::string& text) = 0;
    /// Called when no sprite frame is named like a font's page picture: loads the sheets of the merge area
    /// that hold it, if there are any.
    virtual void loadPage(const std::string& mergeId, const std::string& picture) = 0;

    /// Not owned; null removes it.
    static void install(FontMerger* merger) { installed_ = merger; }
    /// Null when nothing is merged.
    static FontMerger* installed() { return installed_; }

private:
    static inline FontMerger* installed_ = nullptr;
};

}  // namespace engine
