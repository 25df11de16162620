#pragma once

#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Sprite;
class SpriteFrame;

/// Shows progress by revealing part of a sprite: a sector that opens clockwise from the top, or a bar.
class ProgressTimer : public Node {
public:
    enum class Type { Radial = 0, Bar = 1 };

    /// Creates a timer that shows `sprite`. If it is null, the timer draws nothing.
    static ProgressTimer* create(Sprite* sprite);

    ProgressTimer();
    bool initWithSprite(Sprite* sprite);

    /// Retains `sprite` and resizes the node to fit it. The sprite takes the node's colour and opacity.
    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return sprite_.get(); }
    /// Sets the sprite's frame and resizes the node to fit it. Does nothing if there is no sprite.
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// Restores the default shader. Call it after changing the sprite's frame directly.
    void resetBySpriteFrame();

    void setType(Type type) { type_ = type; }
    Type getType() const { return type_; }
    /// Sets the progress, clamped to the range 0 to 100.
    void setPercentage(float percentage);
    float getPercentage() const { return percentage_; }
    /// Sets the sector's centre, or the point that a bar grows from, as a fraction of the image's size.
    void setMidpoint(Vec2 midpoint);
    Vec2 getMidpoint() const { return midpoint_; }
    /// Sets how much a bar shrinks along each axis at 0 percent. For example, (1, 0) is a horizontal bar.
    void setBarChangeRate(Vec2 rate) { barChangeRate_ = rate; }
    Vec2 getBarChangeRate() const { return barChangeRate_; }
    /// Makes a sector open counter-clockwise, or a bar grow from the opposite side.
    void setReverseDirection(bool reverse) { reverse_ = reverse; }

    void setColor(Color3B color) override;
    void setOpacity(uint8_t opacity) override;
    void setCascadeOpacityEnabled(bool enabled) override;
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~ProgressTimer() override;

private:
    /// Appends a vertex at the given fractions of the image's width and height.
    void addPoint(float x, float y);
    void buildBar(float progress);
    void buildSector(float progress);

    RefPtr<Sprite> sprite_;
    Type type_ = Type::Radial;
    float percentage_ = 0;
    Vec2 midpoint_{0.5f, 0.5f};
    Vec2 barChangeRate_{1, 1};
    bool reverse_ = false;

    // A triangle fan around the first vertex.
    std::vector<Vertex> fan_;
    TrianglesCommand command_;
};

}  // namespace engine
