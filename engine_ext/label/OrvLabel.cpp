/*
 * Keeps two labels in step so that they look like one text with a backing layer. Shared settings
 * are written to both labels and read back from the front one, which is valid only as long as
 * nobody changes one label alone. Fonts, colours and opacities go to a single label. The node's
 * own size is refreshed on demand from the current sizes of the labels.
 */
#include "engine_ext/label/OrvLabel.h"

#include <algorithm>

using engine::Label;
using engine::Size;

OrvLabel* OrvLabel::create() {
    return engine::create<OrvLabel>();
}

// Both labels must exist before any other method is called, since the methods use the pointers
// without a check. The higher z-order puts the front label over the back one.
bool OrvLabel::init() {
    back_ = addLabel(1);
    front_ = addLabel(2);
    return true;
}

// The result is held as a counted reference in addition to the node's list of children, so front_
// and back_ stay valid even if the children are removed.
engine::RefPtr<Label> OrvLabel::addLabel(int localZOrder) {
    Label* const label = Label::create();
    label->setIgnoreAnchorPointForPosition(true);
    addChild(label, localZOrder);
    return label;
}

// ---- Size

const Size& OrvLabel::getContentSize() const {
    // The labels change size with their text, font and language.
    const Size front = front_->getContentSize(), back = back_->getContentSize();
    // The labels can differ in size because their fonts differ: a front of 100 x 40 and a back of
    // 104 x 38 give 104 x 40. The cast is needed because this const query stores the result in the
    // node.
    const_cast<OrvLabel*>(this)->setContentSize(
        {std::max(front.width, back.width), std::max(front.height, back.height)});
    return Node::getContentSize();
}

const engine::Mat4& OrvLabel::getNodeToParentTransform() const {
    // Called for its side effect: the stored size has to be current before Node supplies the
    // transform.
    getContentSize();
    return Node::getNodeToParentTransform();
}

// ---- Both labels

void OrvLabel::setString(const std::string& text) {
    front_->setString(text);
    back_->setString(text);
}

void OrvLabel::setLocalizationString(const std::string& key) {
    front_->setLocalizationString(key);
    back_->setLocalizationString(key);
}

// Both labels get the same four values, or the layers would show different texts.
void OrvLabel::updatePlaceHolderContent(const std::string& first, const std::string& second,
                                        const std::string& third, const std::string& fourth) {
    front_->updatePlaceHolderContent(first, second, third, fourth);
    back_->updatePlaceHolderContent(first, second, third, fourth);
}

void OrvLabel::setLocalizationModelV2(const LocalizationModelV2& model) {
    front_->setLocalizationModelV2(model);
    back_->setLocalizationModelV2(model);
}

const engine::LocalizationModelV2& OrvLabel::getLocalizationModelV2() const {
    return front_->getLocalizationModelV2();
}

const engine::LocalizationModel& OrvLabel::getLocalizationModel() const {
    // The empty model is created on first use and never deleted, so the returned reference stays
    // valid until the program ends.
    static const LocalizationModel& none = *new LocalizationModel;
    return none;
}

void OrvLabel::setDimensions(float width, float height) {
    front_->setDimensions(width, height);
    back_->setDimensions(width, height);
}

const Size& OrvLabel::getDimensions() const {
    return front_->getDimensions();
}

void OrvLabel::setHorizontalAlignment(TextHAlignment alignment) {
    front_->setHorizontalAlignment(alignment);
    back_->setHorizontalAlignment(alignment);
}

engine::TextHAlignment OrvLabel::getHorizontalAlignment() const {
    return front_->getHorizontalAlignment();
}

void OrvLabel::setVerticalAlignment(TextVAlignment alignment) {
    front_->setVerticalAlignment(alignment);
    back_->setVerticalAlignment(alignment);
}

engine::TextVAlignment OrvLabel::getVerticalAlignment() const {
    return front_->getVerticalAlignment();
}

void OrvLabel::enableWrap(bool enable) {
    front_->enableWrap(enable);
    back_->enableWrap(enable);
}

bool OrvLabel::isWrapEnabled() const {
    return front_->isWrapEnabled();
}

void OrvLabel::setLineSpacing(float points) {
    front_->setLineSpacing(points);
    back_->setLineSpacing(points);
}

float OrvLabel::getLineSpacing() const {
    return front_->getLineSpacing();
}

void OrvLabel::setBlendFunc(BlendFunc blend) {
    front_->setBlendFunc(blend);
    back_->setBlendFunc(blend);
}

engine::BlendFunc OrvLabel::getBlendFunc() const {
    return front_->getBlendFunc();
}

// ---- One label

void OrvLabel::setFrontBMFontFilePath(const std::string& path) {
    // Only the front label changes. The new font may alter its size, which the next call to
    // getContentSize takes into account.
    front_->setDefaultFont(path);
}

void OrvLabel::setBackBMFontFilePath(const std::string& path) {
    back_->setDefaultFont(path);
}

const std::string& OrvLabel::getFrontBMFontFilePath() const {
    return front_->getBMFontFilePath();
}

const std::string& OrvLabel::getBackBMFontFilePath() const {
    return back_->getBMFontFilePath();
}

// Each layer has its own set of fonts, so a language added to one usually needs a counterpart in
// the other for the layers to match.
void OrvLabel::setFrontLocalizationFonts(const LocalizationFonts& fonts) {
    front_->setLocalizationFonts(fonts);
}

void OrvLabel::setBackLocalizationFonts(const LocalizationFonts& fonts) {
    back_->setLocalizationFonts(fonts);
}

const engine::LocalizationFonts& OrvLabel::getFrontLocalizationFonts() const {
    return front_->getLocalizationFonts();
}

const engine::LocalizationFonts& OrvLabel::getBackLocalizationFonts() const {
    return back_->getLocalizationFonts();
}
