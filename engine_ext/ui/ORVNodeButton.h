#pragma once

#include <string>
#include <vector>

#include "engine/ui/TouchButton.h"
#include "engine_ext/facades/AudioParam.h"

namespace lumora {

/// The button type of scene files. It is only a touch area; other nodes provide its appearance. It can play a
/// sound bank event when it is pressed and when it is clicked.
class ORVNodeButton : public engine::TouchButton {
public:
    using AudioParams = std::vector<orvprotocol::AudioParam>;

    static ORVNodeButton* create();

    /// If `cancel` is true, a touch that is more than `distance` points from where it began does not click
    /// the button. By default this is off and the distance is 20 points.
    void setTouchMovedCanceled(bool cancel, float distance);
    bool isTouchMovedCanceled() const { return touchMoveCancel_; }
    float getTouchMoveCancelDistance() const { return cancelDistance_; }

    /// These set the sounds for a press and for a click. Nothing is played if `bank` or `event` is empty.
    void setTouchDownAudioData(const std::string& bank, const std::string& event,
                               const AudioParams& parameters, bool flag);
    void setTouchUpInsideAudioData(const std::string& bank, const std::string& event,
                                   const AudioParams& parameters, bool flag);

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
};

}  // namespace lumora
