#pragma once

#include "engine/ui/ScrollArea.h"

namespace engine {

class ScrollView;

class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;
    virtual void scrollViewDidScroll(ScrollView* view) = 0;
    virtual void scrollViewDidZoom(ScrollView* view) = 0;
};

/// A scroll area whose content follows the finger, glides on after it and slides back when it is out of its
/// bounds.
class ScrollView : public ScrollArea {
public:
    static ScrollView* create();
    /// With a null container it makes one.
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);

    /// Not retained.
    void setDelegate(ScrollViewDelegate* delegate) { delegate_ = delegate; }
    ScrollViewDelegate* getDelegate() const { return delegate_; }

    /// Computes anew how far a finger can pull the content out of its bounds. Each drag begins with it.
    void updateInset();

    // Limits for a map that is larger than what may be seen of it; -1 means none. A bouncing view does not go
    // to offsets beyond them.

    void setMapMinOffset(float offset) { mapMinOffset_ = offset; }
    void setMapMaxOffset(float offset) { mapMaxOffset_ = offset; }
    /// Whether the offset lies beyond the limits.
    bool checkIsCanMove(Vec2 offset) const;

    void onEnter() override;
    void update(float dt) override;

protected:
    void didScroll() override;
    void didZoom() override;
    bool acceptOffset(Vec2* offset, bool animated) const override;
    void onPress(Touch* touch) override;
    void onDrag(Touch* touch) override;
    void onRelease(Touch* touch) override;

private:
    void glide(float dt);
    void stopGliding();

    ScrollViewDelegate* delegate_ = nullptr;
    Vec2 minInset_;
    Vec2 maxInset_;
    // Points that the finger moved since the last frame, and points a second.
    Vec2 dragged_;
    Vec2 velocity_;
    float mapMinOffset_ = -1;
    float mapMaxOffset_ = -1;
    bool gliding_ = false;
};

}  // namespace engine
