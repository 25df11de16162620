#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/label/LocalizationRecords.h"
#include "engine/ui/TouchButton.h"

namespace engine {

class Label;
class Scale9Sprite;
class SpriteFrame;

/// A button with a background picture and a title, each of which may look different by state. What a state
/// leaves open is taken from the normal one.
///
/// Without a preferred size it is as large as its pictures.
class ControlButton : public TouchButton {
public:
    static ControlButton* create();
    ControlButton();
    bool init() override;

    void setTitleForState(const std::string& title, State state);
    /// The title shown in that state, or "".
    std::string getTitleForState(State state) const;
    /// A font file, or the name of a system font.
    void setTitleTTFForState(const std::string& font, State state);
    void setTitleTTFSizeForState(float size, State state);
    void setTitleColorForState(Color3B color, State state);
    void setBackgroundSpriteFrameForState(SpriteFrame* frame, State state);
    /// The point of the title that stands in the middle of the button.
    void setLabelAnchorPoint(Vec2 anchor);

    // Kept for whoever localizes the title.

    void setLocalizationModel(const LocalizationModel& model) { localizationModel_ = model; }
    const LocalizationModel& getLocalizationModel() const { return localizationModel_; }
    void setLocalizationModelV2(const LocalizationModelV2& model) { localizationModelV2_ = model; }
    const LocalizationModelV2& getLocalizationModelV2() const { return localizationModelV2_; }

    void needsLayout() override;

protected:
    ~ControlButton() override;

private:
    struct Look {
        std::optional<std::string> title;
        std::optional<std::string> font;
        std::optional<float> fontSize;
        std::optional<Color3B> titleColor;
        RefPtr<SpriteFrame> background;
    };

    /// What `part` is in the state, or in the normal one; null when both leave it open.
    template <typename T>
    const T* find(T Look::*part, State state) const;
    void setFont(const std::string& font, float size);

    std::map<State, Look> looks_;
    RefPtr<Scale9Sprite> background_;
    RefPtr<Label> title_;
    // What the title was last told to use.
    std::string font_;
    float fontSize_ = 0;
    LocalizationModel localizationModel_;
    LocalizationModelV2 localizationModelV2_;
};

}  // namespace engine
