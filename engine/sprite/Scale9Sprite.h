#pragma once

#include <string>
#include <vector>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class SpriteFrame;

/// A nine-slice sprite: the corners keep their size, the edges stretch along one axis and the centre
/// stretches along both. Without insets the image is sliced into thirds.
class Scale9Sprite : public Node {
public:
    enum class RenderingType { Simple, Slice };
    enum class State { Normal, Gray };

    /// Creates an empty sprite, which draws nothing.
    static Scale9Sprite* create();
    /// Creates a sprite from an image. These three return null if the image cannot be found.
    static Scale9Sprite* create(const std::string& file);
    static Scale9Sprite* createWithSpriteFrame(SpriteFrame* frame);
    static Scale9Sprite* createWithSpriteFrameName(const std::string& name);

    Scale9Sprite();

    /// Sets the image. These three may also be called on a sprite in use, which keeps its position, insets
    /// and preferred size. They return false and keep the old image if the new one cannot be found.
    bool initWithFile(const std::string& file);
    bool initWithSpriteFrame(SpriteFrame* frame);
    bool initWithSpriteFrameName(const std::string& name);
    /// Removes the image.
    void reset() { setSpriteFrame(nullptr); }

    /// Sets the image; null shows nothing. Without a preferred size, the node takes each new image's size.
    virtual void setSpriteFrame(SpriteFrame* frame);
    SpriteFrame* getSpriteFrame() const { return frame_.get(); }

    /// Resizes the sprite. It keeps this size when its image changes.
    void setPreferredSize(const Size& size);
    /// Returns the preferred size, or the image's own size if none is set.
    Size getPreferredSize() const;
    /// Resizes the sprite without changing its preferred size.
    void setContentSize(const Size& size) override;

    /// The inset setters take the width of an edge, in points of the source image.
    void setInsetLeft(float inset) { setInset(&insetLeft_, inset); }
    void setInsetTop(float inset) { setInset(&insetTop_, inset); }
    void setInsetRight(float inset) { setInset(&insetRight_, inset); }
    void setInsetBottom(float inset) { setInset(&insetBottom_, inset); }
    float getInsetLeft() const { return insetLeft_; }
    float getInsetTop() const { return insetTop_; }
    float getInsetRight() const { return insetRight_; }
    float getInsetBottom() const { return insetBottom_; }

    /// Selects nine-slice drawing (Slice, the default) or stretching of the whole image (Simple).
    void setRenderingType(RenderingType type);
    void setState(State state);
    State getState() const { return state_; }

    /// Stores the direction of a mirrored copy as its sign: -1, 0 or 1. It does not affect drawing.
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
