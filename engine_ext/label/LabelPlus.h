#pragma once

#include <string>
#include <vector>

#include "engine/label/Label.h"
#include "engine_ext/label/STLabelConfig.h"

/// One text in one to four labels on top of each other, for letters with layers. Label 0 lies on top and has
/// the settings that all share. In a language drawn with the FontOptConfig only label 0 is seen.
///
/// The size is that of the seen labels together, whose lower left corner is moved to the origin whenever the
/// size is asked for.
class LabelPlus : public engine::Node {
public:
    using FontOptConfig = engine::FontOptConfig;
    using Label = engine::Label;
    using LocalizationModel = engine::LocalizationModel;
    using LocalizationModelV2 = engine::LocalizationModelV2;

    static constexpr size_t maxLabelCount = 4;

    static LabelPlus* create();
    bool init() override;

    // ---- Layers. An index without label changes nothing.

    /// From the top.
    const engine::RefVector<Label>& getLabels() const { return labels_; }
    size_t getLabelCount() const { return labels_.size(); }
    /// A new label below the others; `sync` gives it the settings that all share. Null when there are four.
    Label* addLabel(bool sync);
    void addLabel(Label* label, bool sync);
    /// The last one stays.
    void removeLabel(Label* label);
    void removeLabel(size_t index);
    void moveLabelTo(size_t from, size_t to);

    void setOffset(engine::Vec2 position, size_t index);
    engine::Vec2 getOffset(size_t index) const;

    /// Makes as many labels as there are configurations: at least one, and the first four.
    void setLabelConfigs(const std::vector<STLabelConfig>& configs);
    std::vector<STLabelConfig> getLabelConfigs() const;

    // ---- All labels. The getters ask label 0.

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

    engine::RefVector<Label> labels_;
};
