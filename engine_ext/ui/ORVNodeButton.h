#pragma once

#include <string>
#include <vector>

#include "engine/ui/TouchButton.h"
#include "engine_ext/facades/AudioParam.h"

namespace lumora {

/// The button of scene files: a touch area over the nodes that are its picture. It can play an event of a
/// sound bank when it is pressed and when it is clicked.
class ORVNodeButton : public engine::TouchButton {
public:
    using AudioParams = std::vector<orvprotocol::AudioParam>;

    static ORVNodeButton* create();

    /// With `cancel`, a finger farther than `distance` points from where it came down does not click. Off at
    /// first, with 20 points.
    void setTouchMovedCanceled(bool cancel, float distance);
    bool isTouchMovedCanceled() const { return touchMoveCancel_; }
    float getTouchMoveCancelDistance() const { return cancelDistance_; }

    /// An event without a bank or without a name plays nothing.
    void setTouchDownAudioData(const std::string& bank, const std::string& event,
                               const AudioParams& parameters, bool flag);
    void setTouchUpInsideAudioData(const std::string& bank, const std::string& event,
                                   const AudioParams& parameters, bool flag);

    /// On at first. The button draws nothing itself, so the flag is only stored.
    void setOpacityModifyRGB(bool modify) override { opacityModifyRGB_ = modify; }
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }

protected:
    void onPressed() override { touchDown_.play(); }
    void onReleasedInside() override { touchUpInside_.play(); }
    bool isPressCancelled(const engine::Touch* touch) const override;

private:
    struct AudioEvent {
        void play() const;

        std::string bank;
        std::string event;
        AudioParams parameters;
        bool flag = false;
    };

    AudioEvent touchDown_;
    AudioEvent touchUpInside_;
    float cancelDistance_ = 20;
    bool touchMoveCancel_ = false;
    bool opacityModifyRGB_ = true;
};

}  // namespace lumora
