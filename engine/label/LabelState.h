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

/// The members of a label; for the label's own source files.
struct Label::State {
    /// Drawn one over the other, in this order.
    enum Layer { Shadow, Outline, Letters, LayerCount };

    /// Neighbouring quads of one page.
    struct Run {
        int page;
        size_t first;
        size_t count;
        QuadCommand command;
    };

    /// Points a pixel of the atlas.
    float letterScale() const {
        const float size = type == LabelType::BMFont ? bmFontSize
                           : type == LabelType::TTF  ? ttfConfig.fontSize
                                                     : systemFontSize;
        return atlas && atlas->getFontSize() > 0 && size > 0 ? size / atlas->getFontSize() : 1;
    }

    // ---- Text
    std::string given;
    // What getString() answers: `given`, but for Arabic text in a bitmap font.
    std::string text;
    // What is drawn, in reading order.
    std::u32string codePoints;
    bool isRightToLeft = false;

    // ---- Font
    LabelType type = LabelType::SystemFont;
    std::string bmFontPath;
    RefPtr<FontAtlas> bitmapFont;
    // 0 for the font's own.
    float bmFontSize = 0;
    // Its outline size holds for system fonts too.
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

    // ---- Looks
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
    // The bitmap font follows the language; set by the first font given for a language or as default.
    bool fontsMode = false;
    std::string placeHolderTemplate;
    // Empty before the first fill.
    std::vector<std::string> placeHolderContents;
    bool fillingPlaceHolders = false;

    // ---- What follows from all that, made when it is next asked for
    bool fontDirty = true;
    bool contentDirty = true;
    RefPtr<FontAtlas> atlas;
    TextLayout layout;
    std::vector<Quad> quads;
    // The first quad behind each layer.
    std::array<size_t, LayerCount> layerEnds{};
    std::vector<Run> runs;
};

}  // namespace engine
