/*
 * Shows a text as textured quads and rebuilds them only when needed. Setters store values in the
 * state and mark the content or the font dirty, and updateContent() does the pending work when a
 * getter or visit() needs the result. It finds the atlas, lays the text out, then builds quads
 * layer by layer and page by page. Quads that follow each other on one page form a run, and draw()
 * sends one command for each run. Colour changes skip the layout and only repaint the existing
 * vertices.
 */
#include "engine/label/Label.h"

#include <algorithm>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Utf8.h"
#include "engine/label/FontAtlasCache.h"
#include "engine/label/FontMerger.h"
#include "engine/label/LabelI18nComponent.h"
#include "engine/label/LabelState.h"
#include "engine/label/Unicode.h"
#include "engine/render/Renderer.h"

namespace engine {

namespace {

// Decides in adaptTextToFont() whether a font file gives way to a system font, and in which
// direction the text runs. PreparedArabic is text whose letters have already been replaced by
// their display forms.
enum class Script { Other, CJK, Arabic, PreparedArabic, Cyrillic };

// Returns true for the shapes of single letters, which only prepared text has. Unprepared text may have the
// signs between the two blocks, which stand for whole words.
bool isArabicLetterForm(char32_t c) {
    return (c >= 0xFB50 && c <= 0xFBFF) || (c >= 0xFE70 && c <= 0xFEFC);
}

// Returns the script of the first CJK, Arabic or Cyrillic character, or Other if there is none.
Script findScript(std::u32string_view text) {
    // The first character that matches decides, so Latin text with a Chinese and then an Arabic
    // character counts as CJK. Once Arabic is found, a single letter form anywhere makes the whole
    // text prepared.
    for (const char32_t c : text) {
        if (isCJKUnicode(c))
            return Script::CJK;
        // Prepared text still has plain digits and punctuation marks, and can begin with them.
        if (isArabicUnicode(c) || isArabicLetterForm(c))
            return std::any_of(text.begin(), text.end(), isArabicLetterForm) ? Script::PreparedArabic
                                                                             : Script::Arabic;
        if (isRussianUnicode(c))
            return Script::Cyrillic;
    }
    return Script::Other;
}

void decode(const std::string& text, std::u32string* codePoints) {
    // Invalid text is only logged, and the callers carry on with the converted characters.
    if (!utf8ToUtf32(text, codePoints))
        log("Label text is not valid UTF-8: \"%s\"", text.c_str());
}

// Returns the font that the merge area uses for `text` in place of `path`, or `path` itself.
std::string findMergedFont(const std::string& mergeId, const std::string& path, const std::string& text) {
    FontMerger* const merger = mergeId.empty() ? nullptr : FontMerger::installed();
    return merger ? merger->findFont(mergeId, path, text) : path;
}

// Assigns `value` and returns true if that changed the field.
template <typename T>
bool assign(T* field, const T& value) {
    // Equal values must not mark the label dirty, which would cost a new layout. Callers combine
    // the result with `|=`, so that an unchanged value does not erase an earlier mark.
    if (*field == value)
        return false;
    *field = value;
    return true;
}

uint8_t multiply(uint8_t a, uint8_t b) {
    // Adding 127 rounds to the nearest value: 100 * 127 / 255 is 49.8 and gives 50. Multiplying by
    // 255 leaves the other factor unchanged.
    return static_cast<uint8_t>((a * b + 127) / 255);
}

// Sets the positions and texture coordinates of a glyph's quad. `corner` is its upper left corner;
// y points up.
void placeQuad(const LetterDefinition& letter, Vec2 corner, float scale, const Texture& texture, Quad* quad) {
    const float right = corner.x + letter.width * scale, bottom = corner.y - letter.height * scale;
    quad->topLeft.x = quad->bottomLeft.x = corner.x;
    quad->topRight.x = quad->bottomRight.x = right;
    quad->topLeft.y = quad->topRight.y = corner.y;
    quad->bottomLeft.y = quad->bottomRight.y = bottom;

    const auto wide = static_cast<float>(texture.getPixelsWide());
    const auto high = static_cast<float>(texture.getPixelsHigh());
    const Size stored = letter.getSizeInTexture();
    const float u = letter.U / wide, v = letter.V / high;
    const float u2 = (letter.U + stored.width) / wide, v2 = (letter.V + stored.height) / high;
    // A rotated glyph is stored turned clockwise by a quarter, so the top edge of the quad reads
    // the right edge of the stored rectangle, from top to bottom.
    if (letter.rotated) {
        quad->topLeft.texCoord = {u2, v};
        quad->topRight.texCoord = {u2, v2};
        quad->bottomLeft.texCoord = {u, v};
        quad->bottomRight.texCoord = {u, v2};
    } else {
        quad->topLeft.texCoord = {u, v};
        quad->topRight.texCoord = {u2, v};
        quad->bottomLeft.texCoord = {u, v2};
        quad->bottomRight.texCoord = {u2, v2};
    }
}

}  // namespace

Label* Label::create() {
    return engine::create<Label>();
}

Label* Label::createWithBMFont(const std::string& bmFontPath, const std::string& text,
                               TextHAlignment alignment, int maxLineWidth) {
    Label* label = create();
    // The font comes before the text, so that setString() adapts the text to the right font type.
    if (!label->setBMFontFilePath(bmFontPath))
        return nullptr;
    label->state_->maxLineWidth = static_cast<float>(maxLineWidth);
    label->setHorizontalAlignment(alignment);
    label->setString(text);
    return label;
}

Label* Label::createWithTTF(const TTFConfig& config, const std::string& text, TextHAlignment alignment,
                            int maxLineWidth) {
    Label* label = create();
    if (!label->setTTFConfig(config))
        return nullptr;
    // This bypasses the dirty flag, which setTTFConfig() has just set. Nothing is laid out before
    // the factory returns.
    label->state_->maxLineWidth = static_cast<float>(maxLineWidth);
    label->setHorizontalAlignment(alignment);
    label->setString(text);
    return label;
}

Label* Label::createWithTTF(const std::string& text, const std::string& fontFile, float fontSize) {
    return createWithTTF({fontFile, fontSize}, text);
}

Label* Label::createWithSystemFont(const std::string& text, const std::string& font, float fontSize) {
    Label* label = create();
    label->setSystemFontName(font);
    label->setSystemFontSize(fontSize);
    label->setString(text);
    return label;
}

Label::Label() : state_(std::make_unique<State>()) {
    setAnchorPoint({0.5f, 0.5f});
    LabelI18nComponent::addTo(this, [this] { onLanguageChanged(); });
}

Label::~Label() = default;

bool Label::init() {
    return Node::init();
}

// ---- Text

void Label::setString(const std::string& text) {
    State& s = *state_;
    // The flag is taken even if the method returns early, so it covers just this one call. A text
    // that does not come from filling place holders becomes the new template.
    const bool isFill = std::exchange(s.fillingPlaceHolders, false);
    // `text` differs from `given` when Arabic was converted for a bitmap font. Comparing with both
    // keeps a caller who passes getString() back from replacing the original with its display
    // form.
    if (text == s.text || text == s.given)
        return;
    if (!isFill)
        s.placeHolderTemplate = text;
    s.given = text;
    adaptTextToFont();
    s.contentDirty = true;
}

const std::string& Label::getString() const {
    return state_->text;
}

int Label::getStringLength() const {
    // Counts code points of the shown text, not bytes: "é" as one code point counts once, though
    // it takes two bytes in UTF-8.
    return static_cast<int>(state_->codePoints.size());
}

int Label::getStringNumLines() const {
    updateContent();
    return state_->layout.getLineCount();
}

// Derives the shown text, the direction and possibly another font type from `given`. It starts
// from the original each time, because the display form for a bitmap font would be wrong input for
// another font type. For bitmap fonts it finally checks whether the merge area wants a different
// font for this text.
void Label::adaptTextToFont() {
    State& s = *state_;
    s.text = s.given;
    decode(s.text, &s.codePoints);
    const Script script = findScript(s.codePoints);

    if (s.type == LabelType::TTF && script != Script::Other && script != Script::PreparedArabic) {
        // The game's font files rarely include these characters.
        s.type = LabelType::SystemFont;
        // The system font takes over the size of the font file. Later Latin text does not switch
        // the label back here; that takes another call of setTTFConfig().
        s.systemFontSize = s.bmFontSize = s.ttfConfig.fontSize;
        if (s.systemFontName.empty())
            s.systemFontName = "Helvetica";
        s.fontDirty = s.contentDirty = true;
    }
    s.source.clear();
    const bool needsDisplayForm = script == Script::Arabic && s.type == LabelType::BMFont;
    if (needsDisplayForm) {
        // Keeps the characters from before the conversion for the layout, which gets them as
        // `options.source`. `codePoints` is then filled again from the display form.
        s.source = std::move(s.codePoints);
        s.text = LabelLocalizer::current().prepareArabic(s.given);
        decode(s.text, &s.codePoints);
    }
    if (needsDisplayForm || script == Script::PreparedArabic)
        s.direction = TextDirection::PreparedRightToLeft;
    else
        s.direction = script == Script::Arabic ? TextDirection::RightToLeft : TextDirection::LeftToRight;

    // A merged font may lack characters of the text, or of its display form.
    if (s.type == LabelType::BMFont &&
        findMergedFont(getMergeID(this), s.bmFontSource, s.text) != s.bmFontPath)
        updateLabelWithBatchEnd();
}

// ---- Font

Label::LabelType Label::getLabelType() const {
    return state_->type;
}

void Label::setFontKind(LabelType type) {
    State& s = *state_;
    // Adapting only on a change of type also ends a cycle: adaptTextToFont() can come back here
    // through setBMFontFilePath(), but the type is already BMFont by then.
    const bool isOther = s.type != type;
    s.type = type;
    s.fontDirty = s.contentDirty = true;
    // The text is adapted differently for each font type, and the new font may lack its characters.
    if (isOther)
        adaptTextToFont();
}

bool Label::setBMFontFilePath(const std::string& path, Vec2 imageOffset, float fontSize) {
    State& s = *state_;
    if (path.empty())
        return false;
    const std::string& mergeId = getMergeID(this);
    // The choice depends on the current text. If the type changes below, adaptTextToFont() may
    // convert the text and then checks the choice again.
    const std::string font = findMergedFont(mergeId, path, s.text);
    FontAtlas* atlas = FontAtlasCache::getInstance()->getBitmapFont(font, mergeId, imageOffset);
    if (!atlas)
        return false;

    // Nothing is stored until the atlas is found, so a failed call leaves the old font in use.
    // `bmFontSource` keeps the requested path, from which later texts search for a merged font
    // again.
    s.bmFontSource = path;
    s.bmFontPath = font;
    // The paths are stored before this return, because the requested path can change while the
    // atlas stays the same.
    if (s.type == LabelType::BMFont && s.bitmapFont == atlas && s.bmFontSize == fontSize)
        return true;
    s.bitmapFont = atlas;
    s.bmFontSize = fontSize;
    setFontKind(LabelType::BMFont);
    return true;
}

const std::string& Label::getBMFontFilePath() const {
    return state_->bmFontPath;
}

const std::string& Label::getBMFontSource() const {
    return state_->bmFontSource;
}

void Label::updateLabelWithBatchEnd() {
    const State& s = *state_;
    if (s.type == LabelType::BMFont)
        setBMFontFilePath(s.bmFontSource, {}, s.bmFontSize);
}

bool Label::setTTFConfig(const TTFConfig& config) {
    // Opens the font now only to report failure. The label fetches its atlas in findFontAtlas(),
    // after later changes to the outline or the text.
    if (!FontAtlasCache::getInstance()->getFontFile(config.fontFilePath, config.fontSize, config.outlineSize))
        return false;
    // The whole configuration is replaced, including an outline size set by enableOutline().
    state_->ttfConfig = config;
    setFontKind(LabelType::TTF);
    return true;
}

const TTFConfig& Label::getTTFConfig() const {
    return state_->ttfConfig;
}

void Label::setSystemFontName(const std::string& name) {
    state_->systemFontName = name;
    setFontKind(LabelType::SystemFont);
}

const std::string& Label::getSystemFontName() const {
    return state_->systemFontName;
}

void Label::setSystemFontSize(float size) {
    // Besides storing the size, this turns a label of any other type into one with a system font.
    state_->systemFontSize = size;
    setFontKind(LabelType::SystemFont);
}

float Label::getSystemFontSize() const {
    return state_->systemFontSize;
}

void Label::setBMFontSize(float size) {
    // The atlas stays the same, so only the layout is marked and not the font.
    state_->contentDirty |= assign(&state_->bmFontSize, size);
}

float Label::getBMFontSize() const {
    const State& s = *state_;
    // A size of zero or less stands for the font's own size: 0 with a font of size 32 returns 32.
    // Without a bitmap font the stored value is returned as it is.
    return s.bmFontSize > 0 || !s.bitmapFont ? s.bmFontSize : s.bitmapFont->getFontSize();
}

FontAtlas* Label::findFontAtlas() const {
    const State& s = *state_;
    FontAtlasCache* fonts = FontAtlasCache::getInstance();
    switch (s.type) {
        case LabelType::BMFont:
            return s.bitmapFont.get();
        case LabelType::TTF:
            return fonts->getFontFile(s.ttfConfig.fontFilePath, s.ttfConfig.fontSize,
                                      s.ttfConfig.outlineSize);
        case LabelType::SystemFont:
            // System fonts share the outline size in `ttfConfig`, since enableOutline() stores it
            // there for every font type.
            return fonts->getSystemFont(s.systemFontName, s.systemFontSize, s.ttfConfig.outlineSize);
    }
    return nullptr;
}

// ---- Layout

void Label::setDimensions(float width, float height) {
    state_->contentDirty |= assign(&state_->dimensions, Size(width, height));
}

const Size& Label::getDimensions() const {
    return state_->dimensions;
}

void Label::setAlignment(TextHAlignment horizontal, TextVAlignment vertical) {
    setHorizontalAlignment(horizontal);
    setVerticalAlignment(vertical);
}

void Label::setHorizontalAlignment(TextHAlignment alignment) {
    state_->contentDirty |= assign(&state_->horizontal, alignment);
}

TextHAlignment Label::getHorizontalAlignment() const {
    return state_->horizontal;
}

void Label::setVerticalAlignment(TextVAlignment alignment) {
    state_->contentDirty |= assign(&state_->vertical, alignment);
}

TextVAlignment Label::getVerticalAlignment() const {
    return state_->vertical;
}

void Label::enableWrap(bool enable) {
    state_->contentDirty |= assign(&state_->wraps, enable);
}

bool Label::isWrapEnabled() const {
    return state_->wraps;
}

void Label::setLineSpacing(float points) {
    state_->contentDirty |= assign(&state_->lineSpacing, points);
}

float Label::getLineSpacing() const {
    return state_->lineSpacing;
}

const Size& Label::getContentSize() const {
    // Pending changes can alter the size, so this getter and the two below finish them before Node
    // answers.
    updateContent();
    return Node::getContentSize();
}

Rect Label::getBoundingBox() const {
    updateContent();
    return Node::getBoundingBox();
}

const Mat4& Label::getNodeToParentTransform() const {
    updateContent();
    return Node::getNodeToParentTransform();
}

void Label::updateContent() const {
    State& s = *state_;
    if (!s.contentDirty)
        return;
    // Cleared first, so that a getter called during the rebuild returns at once instead of
    // starting another one.
    s.contentDirty = false;
    // The font flag is looked at only when the content is dirty too, so whoever sets it must set
    // both.
    if (std::exchange(s.fontDirty, false))
        s.atlas = findFontAtlas();

    TextLayoutOptions options;
    options.dimensions = s.dimensions;
    if (s.wraps)
        options.wrapWidth = s.dimensions.width > 0 ? s.dimensions.width : s.maxLineWidth;
    // The text must be measured at full size first. A shrinkage left from the last layout would
    // make a long text seem to fit.
    s.shrinkage = 1;
    options.scale = s.letterScale();
    options.lineSpacing = s.lineSpacing;
    options.direction = s.direction;
    options.source = s.source;
    options.horizontal = s.horizontal;
    options.vertical = s.vertical;
    s.layout.layOut(s.codePoints, s.atlas.get(), options);
    if (!s.wraps && s.dimensions.width > 0 && s.layout.getTextWidth() > s.dimensions.width) {
        // Without wrapping, a text that is too wide is scaled down: 300 in a width of 200 gives
        // about 0.67. The second layout places the letters at the new scale.
        s.shrinkage = s.dimensions.width / s.layout.getTextWidth();
        options.scale = s.letterScale();
        s.layout.layOut(s.codePoints, s.atlas.get(), options);
    }

    // The size and the quads are only cached results, so the const getters may update them.
    auto* self = const_cast<Label*>(this);
    self->updateQuads();
    // The quads above use the size from the layout, so they do not depend on the node's size being
    // set yet.
    self->setContentSize(s.layout.getSize());
}

// ---- Appearance

void Label::setTextColor(const Color4B& color) {
    if (assign(&state_->textColor, color))
        updateQuadColors();
}

const Color4B& Label::getTextColor() const {
    return state_->textColor;
}

void Label::enableOutline(const Color4B& color, int size) {
    State& s = *state_;
    s.outlineColor = color;
    // A new size needs glyphs with another outline, hence another atlas. The colour is stored
    // beforehand, so both branches use it. Negative sizes count as zero.
    if (assign(&s.ttfConfig.outlineSize, std::max(size, 0)))
        s.fontDirty = s.contentDirty = true;
    else
        updateQuadColors();
}

int Label::getOutlineSize() const {
    return state_->ttfConfig.outlineSize;
}

void Label::enableShadow(const Color4B& color, const Size& offset) {
    State& s = *state_;
    s.hasShadow = true;
    s.shadowColor = color;
    s.shadowOffset = offset;
    // The offset is part of the quads' positions, so they must be built again.
    s.contentDirty = true;
}

void Label::disableEffect() {
    enableOutline(state_->outlineColor, 0);
    state_->contentDirty |= std::exchange(state_->hasShadow, false);
}

void Label::setBlendFunc(BlendFunc blend) {
    state_->blend = blend;
}

BlendFunc Label::getBlendFunc() const {
    return state_->blend;
}

void Label::updateDisplayedColor(Color3B parentColor) {
    Node::updateDisplayedColor(parentColor);
    // Vertices hold the final colour, already combined with the node's, so a change in a parent
    // has to be written into them.
    updateQuadColors();
}

void Label::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    updateQuadColors();
}

void Label::updateQuads() {
    State& s = *state_;
    s.quads.clear();
    s.runs.clear();
    for (int layer = 0; layer < State::LayerCount; ++layer) {
        if (layer != State::Shadow || s.hasShadow)
            addLayer(layer);
        // Ends are running totals, also for a skipped layer. Five letters with a shadow but no
        // outline give 5, 5 and 10, which updateQuadColors() uses to tell the layers apart.
        s.layerEnds[layer] = s.quads.size();
    }
    updateQuadColors();
}

void Label::addLayer(int layer) {
    State& s = *state_;
    const float scale = s.letterScale();
    const Vec2 shift = layer == State::Shadow ? Vec2(s.shadowOffset.width, s.shadowOffset.height) : Vec2();
    // Add the quads page by page, so that the glyphs of one page share a draw command.
    int lastPage = 0;
    // The number of pages is not known in advance. The pass for page 0 sees all visible letters
    // and raises `lastPage`, so letters on pages 0 and 2 take three passes, and page 1 adds
    // nothing.
    for (int page = 0; page <= lastPage; ++page) {
        for (const TextLayout::PlacedLetter& placed : s.layout.getLetters()) {
            // If the glyph has an outline, the shadow takes the outline's shape.
            const bool isOutline =
                layer == State::Outline || (layer == State::Shadow && placed.letter->outline.validDefinition);
            const LetterDefinition& letter = isOutline ? placed.letter->outline : placed.letter->letter;
            // Glyphs without a picture, such as spaces, need no quad. In a font without outlines,
            // the outline layer stays empty this way.
            if (!letter.validDefinition || letter.width <= 0 || letter.height <= 0)
                continue;
            lastPage = std::max(lastPage, letter.textureID);
            if (letter.textureID != page)
                continue;
            // A run may continue across layers. With one page, all layers share a single command;
            // two layers that both use two pages need four.
            if (s.runs.empty() || s.runs.back().page != page)
                s.runs.push_back({page, s.quads.size(), 0, {}});
            ++s.runs.back().count;
            // The layout measures downwards from the top, the quads upwards from the bottom. A
            // height of 40, a pen at 0 and an offset of 4 put the corner at 36.
            const Vec2 corner(placed.pen.x + letter.offsetX * scale,
                              s.layout.getSize().height - placed.pen.y - letter.offsetY * scale);
            placeQuad(letter, corner + shift, scale, *s.atlas->getTexture(page), &s.quads.emplace_back());
        }
    }
}

void Label::updateQuadColors() {
    State& s = *state_;
    const Color3B node = getDisplayedColor();
    // The order must match the layer numbers, back to front. Bitmap fonts ignore the text colour.
    const Color4B layerColors[] = {s.shadowColor, s.outlineColor,
                                   s.type == LabelType::BMFont ? Color4B() : s.textColor};
    size_t quad = 0;
    for (int layer = 0; layer < State::LayerCount; ++layer) {
        const Color4B& own = layerColors[layer];
        const Color3B tinted{multiply(own.r, node.r), multiply(own.g, node.g), multiply(own.b, node.b)};
        const Color4B color = vertexColor(tinted, multiply(own.a, getDisplayedOpacity()), true);
        // `quad` is not reset between layers, so each one starts where the previous one ended.
        for (; quad < s.layerEnds[layer]; ++quad) {
            Quad& q = s.quads[quad];
            q.topLeft.color = q.bottomLeft.color = q.topRight.color = q.bottomRight.color = color;
        }
    }
}

void Label::visit(Renderer* renderer, const Mat4& parentTransform, uint32_t flags) {
    // draw() reads the runs and quads without checking the dirty flag, so they must be current
    // before Node goes on.
    updateContent();
    Node::visit(renderer, parentTransform, flags);
}

void Label::draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {
    State& s = *state_;
    // Calling Node's version skips the check for pending changes, which visit() has already made.
    if (s.runs.empty() || !renderer->checkVisibility(transform, Node::getContentSize()))
        return;
    // Glyphs are always premultiplied, so this source factor would apply their alpha twice.
    BlendFunc blend = s.blend;
    if (blend.src == BlendFunc::nonPremultiplied.src)
        blend.src = BlendFunc::premultiplied.src;
    for (State::Run& run : s.runs) {
        // Asking for the texture on every draw lets the atlas upload glyphs that were added since
        // the last one. The command lives in the run because the renderer receives its address.
        run.command.init(getGlobalZOrder(), s.atlas->getTexture(run.page), getGLProgramState(), blend,
                         &s.quads[run.first], run.count, transform, flags);
        renderer->addCommand(&run.command);
    }
}

}  // namespace engine
