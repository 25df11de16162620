#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/label/FontAtlas.h"
#include "engine/label/Label.h"
#include "engine/label/TextLayout.h"
#include "engine/render/RenderCommand.h"
#include "engine/render/Vertex.h"

namespace engine {

/// The private data of Label. Only Label's own source files include this header.
struct Label::State {
    /// The layers are drawn in this order, from back to front.
    enum Layer { Shadow, Outline, Letters, LayerCount };

    /// Consecutive quads that use the same atlas page.
    struct Run {
        int page;
        size_t first;
        size_t count;
        QuadCommand command;
    };

    /// Returns the number of points per atlas pixel.
    float letterScale() const {
        const float size = type == LabelType::BMFont ? bmFontSize
                           : type == LabelType::TTF  ? ttfConfig.fontSize
                                                     : systemFontSize;
        return shrinkage * (atlas && atlas->getFontSize() > 0 && size > 0 ? size / atlas->getFontSize() : 1);
    }

    // ---- Text
    std::string given;
    // The result of getString(). It equals `given`, except for Arabic text in a bitmap font.
    std::string text;
    // The characters of `text`.
    std::u32string codePoints;
    // The characters of `given` if `text` is their display form, otherwise empty.
    std::u32string source;
    TextDirection direction = TextDirection::LeftToRight;

    // ---- Font
    LabelType type = LabelType::SystemFont;
    std::string bmFontPath;
    // The font that was asked for. A merge area may have replaced it by one with fewer characters.
    std::string bmFontSource;
    RefPtr<FontAtlas> bitmapFont;
    // 0 means the font's native size.
    float bmFontSize = 0;
    // Its outline size also applies to system fonts.
    TTFConfig ttfConfig;
    std::string systemFontName = "Helvetica";
    float systemFontSize = 12;

    // ---- Layout
    Size dimensions;
    float maxLineWidth = 0;
    bool wraps = true;
    float lineSpacing = 0;
    TextHAlignment horizontal = TextHAlignment::Left;
    TextVAlignment vertical = TextVAlignment::Top;

    // ---- Appearance
    Color4B textColor;
    Color4B outlineColor;
    Color4B shadowColor;
    Size shadowOffset;
    bool hasShadow = false;
    BlendFunc blend;

    // ---- Localization
    std::string localizationString;
    LocalizationModel localizationModel;
    LocalizationModelV2 localizationModelV2;
    LocalizationFonts localizationFonts;
    FontOptConfig fontOptConfig;
    std::string defaultFont;
    // True if the bitmap font follows the language. Set by setLocalizationFonts() and setDefaultFont().
    bool fontsMode = false;
    std::string placeHolderTemplate;
    // Empty until updatePlaceHolderContent() is first called.
    std::vector<std::string> placeHolderContents;
    bool fillingPlaceHolders = false;

    // ---- Derived data, recomputed on demand
    bool fontDirty = true;
    bool contentDirty = true;
    RefPtr<FontAtlas> atlas;
    TextLayout layout;
    // Below 1 if the text would otherwise be too wide for its box.
    float shrinkage = 1;
    std::vector<Quad> quads;
    // For each layer, the index one past its last quad.
    std::array<size_t, LayerCount> layerEnds{};
    std::vector<Run> runs;
};

}  // namespace engine
