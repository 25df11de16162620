#pragma once

#include "engine/ui/Widget.h"

namespace engine {

class Scale9Sprite;
class Sprite;

/// A ball on a bar, which a finger moves between 0 and 100 per cent.
class Slider : public Widget {
public:
    enum class EventType { PercentChanged, Pressed, Released, Cancelled };
    using Listener = std::function<void(RefCounted* sender, EventType event)>;

    static Slider* create();
    bool init() override;

    /// The bar, and the part of it on the left of the ball.
    void loadBarTexture(const std::string& name, TextureSource source = TextureSource::File);
    void loadProgressBarTexture(const std::string& name, TextureSource source = TextureSource::File);
    /// A state without a picture of its own shows the normal one.
    void loadBallTextures(const std::string& normal, const std::string& pressed, const std::string& disabled,
                          TextureSource source = TextureSource::File);

    /// On at first: the slider takes the size of its bar's picture. Off, the bar is stretched to the slider.
    void setSizeFollowsTexture(bool follows) { sizeFollowsTexture_ = follows; }

    /// Cut to 0 to 100. Tells no listener.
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
    /// The ball may be larger than its bar.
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
