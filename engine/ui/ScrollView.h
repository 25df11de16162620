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

/// A scroll area whose content follows the finger, keeps moving by inertia after release, and bounces back
/// when it is out of bounds.
class ScrollView : public ScrollArea {
public:
    static ScrollView* create();
    /// Creates a view. If `container` is null, an empty one is created.
    static ScrollView* create(const Size& viewSize, Node* container = nullptr);

    /// Sets the delegate without taking ownership.
    void setDelegate(ScrollViewDelegate* delegate) { delegate_ = delegate; }
    ScrollViewDelegate* getDelegate() const { return delegate_; }

    /// Recomputes how far the content can be dragged beyond its bounds. Called at the start of each drag.
    void updateInset();

    // Scroll limits for a map of which only a part may be shown; -1 means no limit. A view with bouncing
    // enabled rejects offsets beyond them.

    void setMapMinOffset(float offset) { mapMinOffset_ = offset; }
    void setMapMaxOffset(float offset) { mapMaxOffset_ = offset; }
    /// Returns true if the offset is beyond the map limits, which, despite the name, means that the view
    /// cannot move there.
    bool checkIsCanMove(Vec2 offset) const;

    bool isGliding() const override;

    void onEnter() override;
    void update(float dt) override;

protected:
    void didScroll() override;
    void didZoom() override;
    void stopInertia() override { gliding_ = false; }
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
    // The distance dragged since the last frame in points, and the velocity in points per second.
    Vec2 dragged_;
    Vec2 velocity_;
    float mapMinOffset_ = -1;
    float mapMaxOffset_ = -1;
    bool gliding_ = false;
};

}  // namespace engine
