/*
 * Keeps a short list of labels in step as the layers of one lettering. The order of labels_
 * decides the stacking, and label 0 is the source for shared settings, for the getters and for the
 * choice of whether the lower layers are shown. Changes to the list therefore end by renewing
 * z-orders or visibility. The size is not tracked as labels change, but recomputed when it is
 * queried, when the transform is requested and before drawing.
 */
#include "engine_ext/label/LabelPlus.h"

#include <algorithm>

#include "engine/label/LabelI18nComponent.h"

using engine::Label;
using engine::LabelI18nComponent;
using engine::Rect;

namespace {

// Index 0 gets 4 and index 3 gets 1, so a lower index is drawn above a higher one.
int zOrderAt(size_t index) {
    return static_cast<int>(LabelPlus::maxLabelCount - index);
}

}  // namespace

LabelPlus* LabelPlus::create() {
    return engine::create<LabelPlus>();
}

// The first label is added here because the getters and hideUnusedLabels read label 0 without
// checking that it exists. It is added without syncing, as there is nothing to copy from yet.
bool LabelPlus::init() {
    return Node::init() && LabelI18nComponent::addTo(this, [this] { _updateOptFont(); }) && addLabel(false);
}

// ---- Layers

Label* LabelPlus::addLabel(bool sync) {
    if (labels_.size() >= maxLabelCount)
        return nullptr;
    Label* const label = Label::create();
    addLabel(label, sync);
    return label;
}

// A label that does not fit is not added, and the caller is not told. The z-order is taken from
// the list size before the label is appended, which equals its future index.
void LabelPlus::addLabel(Label* label, bool sync) {
    if (labels_.size() >= maxLabelCount)
        return;
    if (sync)
        _SyncProperties(label);
    label->setIgnoreAnchorPointForPosition(true);
    addChild(label, zOrderAt(labels_.size()));
    labels_.pushBack(label);
    hideUnusedLabels();
}

// Copies only what all layers share. Fonts, colour, opacity and position are left alone, because
// they belong to the single layer and are set by setLabelConfigs.
void LabelPlus::_SyncProperties(Label* label) const {
    if (labels_.empty() || label == labels_.front())
        return;
    const Label& master = *labels_.front();
    label->setBlendFunc(master.getBlendFunc());
    label->setDimensions(master.getDimensions().width, master.getDimensions().height);
    label->setAlignment(master.getHorizontalAlignment(), master.getVerticalAlignment());
    label->enableWrap(master.isWrapEnabled());
    label->setLineSpacing(master.getLineSpacing());
    label->setLocalizationModel(master.getLocalizationModel());
    label->setLocalizationModelV2(master.getLocalizationModelV2());
    label->setFontOptConfig(master.getFontOptConfig());
    label->setLocalizationString(master.getLocalizationKey());
    label->setString(master.getString());
}

void LabelPlus::removeLabel(Label* label) {
    if (const ptrdiff_t index = labels_.indexOf(label); index >= 0)
        removeLabel(static_cast<size_t>(index));
}

void LabelPlus::removeLabel(size_t index) {
    if (labels_.size() <= 1 || index >= labels_.size())
        return;
    // The child is removed first, because after eraseAt the index refers to the next label or to
    // none. If label 0 is removed, the former label 1 takes over its role.
    removeChild(labels_.at(index));
    labels_.eraseAt(index);
    _resetLabelsZOrder();
}

void LabelPlus::moveLabelTo(size_t from, size_t to) {
    if (from == to || from >= labels_.size() || to >= labels_.size())
        return;
    // The reference keeps the label alive while it is missing from the list. The target index
    // applies after the removal: moving 0 to 2 in A, B, C, D gives B, C, A, D.
    const engine::RefPtr<Label> label = labels_.at(from);
    labels_.eraseAt(from);
    labels_.insert(to, label.get());
    _resetLabelsZOrder();
}

void LabelPlus::_resetLabelsZOrder() {
    for (size_t i = 0; i < labels_.size(); ++i)
        labels_.at(i)->setLocalZOrder(zOrderAt(i));
    // Another label may be on top now.
    hideUnusedLabels();
}

// The position is not final: updateContentSize may later shift all labels together, so getOffset
// can return another value. Only the distances between labels are kept.
void LabelPlus::setOffset(engine::Vec2 position, size_t index) {
    if (index < labels_.size())
        labels_.at(index)->setPosition(position);
}

engine::Vec2 LabelPlus::getOffset(size_t index) const {
    return index < labels_.size() ? labels_.at(index)->getPosition() : engine::Vec2();
}

void LabelPlus::setLabelConfigs(const std::vector<STLabelConfig>& configs) {
    // An empty list gives a count of 1, and six configurations give 4.
    const size_t count = std::clamp<size_t>(configs.size(), 1, maxLabelCount);
    while (labels_.size() < count)
        addLabel(true);
    // Labels are removed from the end, so the upper layers and their shared settings survive.
    while (labels_.size() > count)
        removeLabel(labels_.size() - 1);

    // With an empty list, the one remaining label keeps its settings, since there is no
    // configuration to read.
    for (size_t i = 0; i < std::min(count, configs.size()); ++i) {
        Label& label = *labels_.at(i);
        label.setDefaultFont(configs[i].fontFile);
        label.setLocalizationFonts(configs[i].fonts);
        label.setColor(configs[i].color);
        label.setOpacity(configs[i].opacity);
        label.setPosition(configs[i].offset);
    }
}

// The offsets are the current positions, including any shift made by updateContentSize.
std::vector<STLabelConfig> LabelPlus::getLabelConfigs() const {
    std::vector<STLabelConfig> configs;
    for (const Label* label : labels_)
        configs.push_back({label->getBMFontSource(), label->getLocalizationFonts(), label->getColor(),
                           label->getOpacity(), label->getPosition()});
    return configs;
}

// ---- All labels

void LabelPlus::setLocalizationString(const std::string& key) {
    for (Label* label : labels_)
        label->setLocalizationString(key);
}

// Every label gets the model before _updateOptFont runs, because the visibility check reads it
// from label 0 and the size depends on the labels that are visible.
void LabelPlus::setLocalizationModel(const LocalizationModel& model) {
    for (Label* label : labels_)
        label->setLocalizationModel(model);
    _updateOptFont();
}

const engine::LocalizationModel& LabelPlus::getLocalizationModel() const {
    return labels_.front()->getLocalizationModel();
}

void LabelPlus::setLocalizationModelV2(const LocalizationModelV2& model) {
    for (Label* label : labels_)
        label->setLocalizationModelV2(model);
    _updateOptFont();
}

const engine::LocalizationModelV2& LabelPlus::getLocalizationModelV2() const {
    return labels_.front()->getLocalizationModelV2();
}

void LabelPlus::setFontOptConfig(const FontOptConfig& config) {
    for (Label* label : labels_)
        label->setFontOptConfig(config);
    _updateOptFont();
}

const engine::FontOptConfig& LabelPlus::getFontOptConfig() const {
    return labels_.front()->getFontOptConfig();
}

void LabelPlus::_updateOptFont() {
    hideUnusedLabels();
    updateContentSize();
}

void LabelPlus::hideUnusedLabels() {
    const bool onlyTop =
        engine::LabelLocalizer::current().usesOptimizedFont(getLocalizationModelV2(), getLocalizationModel());
    for (Label* label : labels_)
        label->setVisible(!onlyTop || label == labels_.front());
}

// ---- Size

void LabelPlus::updateContentSize() {
    Rect all;
    bool isFirst = true;
    for (const Label* label : labels_) {
        if (!label->isVisible())
            continue;
        // The first box is taken as it is. Merging it with the empty rectangle at the origin could
        // make the result too large.
        all = isFirst ? label->getBoundingBox() : all.unionWith(label->getBoundingBox());
        isFirst = false;
    }
    // Boxes of 100 x 40 at (0, 0) and (-3, -2) combine to 103 x 42 at (-3, -2), so every label
    // moves by (3, 2). Hidden labels move too, which keeps their distance to label 0 for when they
    // are shown again. A repeated call finds the origin at zero and moves nothing.
    if (all.origin != engine::Vec2()) {
        for (Label* label : labels_)
            label->setPosition(label->getPosition() - all.origin);
    }
    setContentSize(all.size);
}

const engine::Size& LabelPlus::getContentSize() const {
    // Labels change size with their text, font and language. Whoever asks for the size lays something out by
    // it, so the labels have to be inside the reported area from now on.
    const_cast<LabelPlus*>(this)->updateContentSize();
    return Node::getContentSize();
}

// The size is queried for its side effect, so that Node works with the current size and not with
// that of an earlier text.
const engine::Mat4& LabelPlus::getNodeToParentTransform() const {
    getContentSize();
    return Node::getNodeToParentTransform();
}

void LabelPlus::visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) {
    // The labels must be in their final places before Node::visit draws them.
    updateContentSize();
    Node::visit(renderer, parentTransform, flags);
}
