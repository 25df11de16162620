#pragma once

#include "engine/ui/Widget.h"

namespace engine {

class Scale9Sprite;
class Sprite;

/// A slider whose handle, the ball, is dragged along a bar to choose a value from 0 to 100 percent.
class Slider : public Widget {
public:
    enum class EventType { PercentChanged, Pressed, Released, Cancelled };
    using Listener = std::function<void(RefCounted* sender, EventType event)>;

    static Slider* create();
    bool init() override;

    // Image setters. If several sprite sheets have a frame of that name, the one of `sheet` is shown.

    /// Sets the image of the whole bar.
    void loadBarTexture(const std::string& name, TextureSource source = TextureSource::File,
                        const std::string& sheet = "");
    /// Sets the image of the filled part of the bar, to the left of the ball.
    void loadProgressBarTexture(const std::string& name, TextureSource source = TextureSource::File,
                                const std::string& sheet = "");
    /// Sets the ball's images. A state without its own image shows the normal one.
    void loadBallTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                          TextureSource source = TextureSource::File, const std::string& sheet = "");

    /// Sets whether loading the bar's image resizes the slider to fit it, which is the default. Otherwise the
    /// bar is stretched to the slider's size.
    void setSizeFollowsTexture(bool follows) { sizeFollowsTexture_ = follows; }

    /// Sets the value, clamped to the range 0 to 100, without notifying the listener.
    void setPercent(int percent);
    int getPercent() const { return percent_; }

    void setEventListener(Listener listener) { listener_ = std::move(listener); }

    bool onTouchBegan(Touch* touch, Event* event) override;
    void onTouchMoved(Touch* touch, Event* event) override;
    void onTouchEnded(Touch* touch, Event* event) override;
    void onTouchCancelled(Touch* touch, Event* event) override;

protected:
    ~Slider() override;
    void updateLook() override;
    /// Also accepts touches on the ball, which may extend beyond the bar.
    bool isTouchInside(const Touch* touch) const override;

private:
    void moveBall(const Touch* touch);
    void tell(EventType event);

    RefPtr<Scale9Sprite> bar_;
    RefPtr<Scale9Sprite> progress_;
    RefPtr<Sprite> ball_;
    RefPtr<SpriteFrame> ballNormal_;
    RefPtr<SpriteFrame> ballPressed_;
    RefPtr<SpriteFrame> ballDisabled_;
    Listener listener_;
    int percent_ = 0;
    bool sizeFollowsTexture_ = true;
    bool held_ = false;
};

}  // namespace engine
