#pragma once

#include <string>
#include <vector>

#include "engine/label/Label.h"
#include "engine_ext/label/STLabelConfig.h"

/// Draws the same text with one to four stacked labels, for layered lettering. Label 0 is on top and
/// provides the settings that all labels share. In languages that are drawn with the FontOptConfig, only
/// label 0 is visible.
///
/// The content size is the combined bounding box of the visible labels. Querying the size also moves the
/// labels so that the lower left corner of that box is at the origin.
class LabelPlus : public engine::Node {
public:
    using FontOptConfig = engine::FontOptConfig;
    using Label = engine::Label;
    using LocalizationModel = engine::LocalizationModel;
    using LocalizationModelV2 = engine::LocalizationModelV2;

    static constexpr size_t maxLabelCount = 4;

    static LabelPlus* create();
    bool init() override;

    // ---- Layers. Calls with an out-of-range index change nothing.

    /// Returns the labels, topmost first.
    const engine::RefVector<Label>& getLabels() const { return labels_; }
    size_t getLabelCount() const { return labels_.size(); }
    /// Adds a label below the others and returns it, or returns null if there are already four. If `sync` is
    /// true, the shared settings are copied to it from label 0.
    Label* addLabel(bool sync);
    void addLabel(Label* label, bool sync);
    /// Removes a label, unless it is the only one left.
    void removeLabel(Label* label);
    void removeLabel(size_t index);
    void moveLabelTo(size_t from, size_t to);

    void setOffset(engine::Vec2 position, size_t index);
    engine::Vec2 getOffset(size_t index) const;

    /// Adds or removes labels until there is one per configuration, and applies the configurations. At least
    /// one label remains, and only the first four configurations are used.
    void setLabelConfigs(const std::vector<STLabelConfig>& configs);
    std::vector<STLabelConfig> getLabelConfigs() const;

    // ---- Settings of all labels. The getters return the values of label 0.

    void setLocalizationString(const std::string& key);
    void setLocalizationModel(const LocalizationModel& model);
    const LocalizationModel& getLocalizationModel() const;
    void setLocalizationModelV2(const LocalizationModelV2& model);
    const LocalizationModelV2& getLocalizationModelV2() const;
    void setFontOptConfig(const FontOptConfig& config);
    const FontOptConfig& getFontOptConfig() const;

    void updateContentSize();
    const engine::Size& getContentSize() const override;
    const engine::Mat4& getNodeToParentTransform() const override;
    void visit(engine::Renderer* renderer, const engine::Mat4& parentTransform, uint32_t flags) override;

private:
    void _SyncProperties(Label* label) const;
    void _resetLabelsZOrder();
    void _updateOptFont();
    void hideUnusedLabels();

    engine::RefVector<Label> labels_;
};
