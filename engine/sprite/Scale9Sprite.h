#pragma once

#include <string>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class SpriteFrame;

/// A picture cut into nine parts: the corners keep their size, the edges stretch along one axis and the
/// middle along both. Without insets the cuts are at the thirds.
class Scale9Sprite : public Node {
public:
    enum class RenderingType { Simple, Slice };
    enum class State { Normal, Gray };

    /// Without a picture, which draws nothing.
    static Scale9Sprite* create();
    /// These answer null when there is no such picture.
    static Scale9Sprite* create(const std::string& file);
    static Scale9Sprite* createWithSpriteFrame(SpriteFrame* frame);
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name);

    Scale9Sprite();

    /// May be called again on a live sprite, which keeps its place, insets and preferred size. False, the
    /// picture kept, when there is no such picture.
    bool initWithFile(const std::string& file);
    bool initWithSpriteFrame(SpriteFrame* frame);
    bool initWithSpriteFrameName(const std::string& name);
    /// Drops the picture.
    void reset() { setSpriteFrame(nullptr); }

    /// Null shows nothing. Until there is a preferred size the node takes the size of each new picture.
    virtual void setSpriteFrame(SpriteFrame* frame);
    SpriteFrame* getSpriteFrame() const { return frame_.get(); }

    /// The size to be drawn at, which later pictures keep.
    void setPreferredSize(const Size& size);
    /// The picture's own size until one is set.
    Size getPreferredSize() const;
    /// Draws at another size and leaves the preferred one alone.
    void setContentSize(const Size& size) override;

    /// Widths of the edges in picture points.
    void setInsetLeft(float inset) { setInset(&insetLeft_, inset); }
    void setInsetTop(float inset) { setInset(&insetTop_, inset); }
    void setInsetRight(float inset) { setInset(&insetRight_, inset); }
    void setInsetBottom(float inset) { setInset(&insetBottom_, inset); }
    float getInsetLeft() const { return insetLeft_; }
    float getInsetTop() const { return insetTop_; }
    float getInsetRight() const { return insetRight_; }
    float getInsetBottom() const { return insetBottom_; }

    /// Simple stretches the picture as a whole.
    void setRenderingType(RenderingType type);
    void setState(State state);
    State getState() const { return state_; }

    /// Directions of a mirrored copy, -1, 0 or 1 (the sign is kept).
    void setCopyFlipXDir(int direction) { setCopyFlip(&copyFlipX_, direction); }
    void setCopyFlipYDir(int direction) { setCopyFlip(&copyFlipY_, direction); }

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    BlendFunc getBlendFunc() const { return blend_; }
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~Scale9Sprite() override;

private:
    void setInset(float* inset, float value);
    void setCopyFlip(int* direction, int value);
    void updateQuads();
    void updateQuadColors();

    RefPtr<SpriteFrame> frame_;
    Size preferredSize_;
    float insetLeft_ = 0;
    float insetTop_ = 0;
    float insetRight_ = 0;
    float insetBottom_ = 0;
    std::vector<Quad> quads_;
    QuadCommand command_;
    BlendFunc blend_;
    int copyFlipX_ = 0;
    int copyFlipY_ = 0;
    RenderingType renderingType_ = RenderingType::Slice;
    State state_ = State::Normal;
    bool opacityModifyRGB_ = true;
    bool quadsDirty_ = true;
};

}  // namespace engine
