#pragma once

#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Sprite;
class SpriteFrame;

/// Shows a part of a sprite's picture: a sector that opens clockwise from the top, or a bar.
class ProgressTimer : public Node {
public:
    enum class Type { Radial = 0, Bar = 1 };

    /// `sprite` becomes the picture; null is legal and draws nothing.
    static ProgressTimer* create(Sprite* sprite);

    ProgressTimer();
    bool initWithSprite(Sprite* sprite);

    /// The node takes the sprite's size, the sprite the node's colour and opacity.
    void setSprite(Sprite* sprite);
    Sprite* getSprite() const { return sprite_.get(); }
    /// Gives the sprite that frame; nothing without a sprite.
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// Follows the sprite after its frame was changed from outside.
    void resetBySpriteFrame();

    void setType(Type type) { type_ = type; }
    Type getType() const { return type_; }
    /// 0 to 100.
    void setPercentage(float percentage);
    float getPercentage() const { return percentage_; }
    /// Where the progress begins, as a fraction of the picture: the sector's centre, or the point that a bar
    /// grows from.
    void setMidpoint(Vec2 midpoint);
    Vec2 getMidpoint() const { return midpoint_; }
    /// How much of each axis a bar gives up at 0 percent: (1, 0) is a horizontal bar.
    void setBarChangeRate(Vec2 rate) { barChangeRate_ = rate; }
    Vec2 getBarChangeRate() const { return barChangeRate_; }
    /// Counter-clockwise; a bar grows from the opposite side.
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
    /// Appends the point of the picture at that fraction of its width and height.
    void addPoint(float x, float y);
    void buildBar(float progress);
    void buildSector(float progress);

    RefPtr<Sprite> sprite_;
    Type type_ = Type::Radial;
    float percentage_ = 0;
    Vec2 midpoint_{0.5f, 0.5f};
    Vec2 barChangeRate_{1, 1};
    bool reverse_ = false;

    // A fan around the first point.
    std::vector<Vertex> fan_;
    TrianglesCommand command_;
};

}  // namespace engine
