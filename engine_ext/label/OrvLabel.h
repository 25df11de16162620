#pragma once

#include <string>

#include "engine/label/Label.h"

/// Draws the same text with two stacked labels, front and back, each with its own font, colour and opacity.
/// The content size is the larger width and the larger height of the two.
class OrvLabel : public engine::Node {
public:
    using BlendFunc = engine::BlendFunc;
    using Color3B = engine::Color3B;
    using LocalizationFonts = engine::LocalizationFonts;
    using LocalizationModel = engine::LocalizationModel;
    using LocalizationModelV2 = engine::LocalizationModelV2;
    using TextHAlignment = engine::TextHAlignment;
    using TextVAlignment = engine::TextVAlignment;

    static OrvLabel* create();
    bool init() override;

    // ---- Settings of both labels. The getters return the values of the front label.

    void setString(const std::string& text);
    void setLocalizationString(const std::string& key);
    void updatePlaceHolderContent(const std::string& first, const std::string& second,
                                  const std::string& third, const std::string& fourth);
    void setLocalizationModelV2(const LocalizationModelV2& model);
    const LocalizationModelV2& getLocalizationModelV2() const;
    /// String tables are not supported: the setter does nothing and the getter returns an empty model.
    void setLocalizationModel(const LocalizationModel&) {}
    const LocalizationModel& getLocalizationModel() const;

    void setDimensions(float width, float height);
    const engine::Size& getDimensions() const;
    void setHorizontalAlignment(TextHAlignment alignment);
    TextHAlignment getHorizontalAlignment() const;
    void setVerticalAlignment(TextVAlignment alignment);
    TextVAlignment getVerticalAlignment() const;
    void enableWrap(bool enable);
    bool isWrapEnabled() const;
    void setLineSpacing(float points);
    float getLineSpacing() const;
    void setBlendFunc(BlendFunc blend);
    BlendFunc getBlendFunc() const;

    // ---- Settings of a single label

    /// Sets the default font, which is used for languages that have no font of their own.
    void setFrontBMFontFilePath(const std::string& path);
    void setBackBMFontFilePath(const std::string& path);
    const std::string& getFrontBMFontFilePath() const;
    const std::string& getBackBMFontFilePath() const;
    void setFrontLocalizationFonts(const LocalizationFonts& fonts);
    void setBackLocalizationFonts(const LocalizationFonts& fonts);
    const LocalizationFonts& getFrontLocalizationFonts() const;
    const LocalizationFonts& getBackLocalizationFonts() const;

    void setFrontColor(Color3B color) { front_->setColor(color); }
    void setBackColor(Color3B color) { back_->setColor(color); }
    Color3B getFrontColor() const { return front_->getColor(); }
    Color3B getBackColor() const { return back_->getColor(); }
    void setFrontOpacity(uint8_t opacity) { front_->setOpacity(opacity); }
    void setBackOpacity(uint8_t opacity) { back_->setOpacity(opacity); }
    uint8_t getFrontOpacity() const { return front_->getOpacity(); }
    uint8_t getBackOpacity() const { return back_->getOpacity(); }

    const engine::Size& getContentSize() const override;
    const engine::Mat4& getNodeToParentTransform() const override;

private:
    engine::RefPtr<engine::Label> addLabel(int localZOrder);

    engine::RefPtr<engine::Label> front_;
    engine::RefPtr<engine::Label> back_;
};
