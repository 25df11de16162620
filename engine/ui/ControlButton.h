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

/// A button with a background image and a title, both of which can vary by state. A property that is not set
/// for a state falls back to the normal state's value.
///
/// Without a preferred size, the button is just large enough for its background and its title.
class ControlButton : public TouchButton {
public:
    static ControlButton* create();
    ControlButton();
    bool init() override;

    void setTitleForState(const std::string& title, State state);
    /// Returns the title shown in this state, or "" if there is none.
    std::string getTitleForState(State state) const;
    /// Sets the title's font, which is a font file or the name of a system font.
    void setTitleTTFForState(const std::string& font, State state);
    void setTitleTTFSizeForState(float size, State state);
    void setTitleColorForState(Color3B color, State state);
    void setBackgroundSpriteFrameForState(SpriteFrame* frame, State state);
    /// Sets the title's anchor point, which is placed at the centre of the button.
    void setLabelAnchorPoint(Vec2 anchor);

    // The button only stores these models, for the code that localizes its title.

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

    /// Returns the value of `part` for `state`, falling back to the normal state. Returns null if
    /// neither sets it.
    template <typename T>
    const T* find(T Look::*part, State state) const;
    void setFont(const std::string& font, float size);

    std::map<State, Look> looks_;
    RefPtr<Scale9Sprite> background_;
    RefPtr<Label> title_;
    // The font that was last requested for the title.
    std::string font_;
    float fontSize_ = 0;
    LocalizationModel localizationModel_;
    LocalizationModelV2 localizationModelV2_;
};

}  // namespace engine
