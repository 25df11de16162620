#pragma once

#include <memory>
#include <string>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Material;
class SpriteFrame;
class Texture;

/// A node that shows one picture. An empty sprite is legal and draws nothing.
class Sprite : public Node {
public:
    static Sprite* create();
    /// Null when there is no such picture (see TextureCache for the replacement).
    static Sprite* create(const std::string& file);
    /// `rect` is in picture pixels, from the upper left corner.
    static Sprite* createWithTexture(Texture* texture, const Rect& rect);
    static Sprite* createWithTexture(Texture* texture);
    static Sprite* createWithSpriteFrame(SpriteFrame* frame);
    static Sprite* createWithSpriteFrameName(const std::string& name);

    Sprite();
    bool init() override;
    /// May be called again on a live sprite, which keeps its parent and position.
    bool initWithFile(const std::string& file);
    bool initWithTexture(Texture* texture, const Rect& rect);
    bool initWithSpriteFrame(SpriteFrame* frame);
    bool initWithSpriteFrameName(const std::string& name);

    /// Shows another frame; the size becomes the frame's untrimmed size and the blend function fits the
    /// texture. An unknown name keeps the picture.
    virtual void setSpriteFrame(const std::string& name);
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// The frame shown, or null when a plain texture is shown.
    SpriteFrame* getSpriteFrame() const { return frame_.get(); }

    /// Keeps the texture rectangle.
    virtual void setTexture(Texture* texture);
    void setTexture(const std::string& file);
    Texture* getTexture() const { return texture_.get(); }
    /// The rectangle in the texture, and the untrimmed size that becomes the content size.
    void setTextureRect(const Rect& rect);
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    const Rect& getTextureRect() const { return rect_; }
    bool isTextureRectRotated() const { return rotated_; }

    /// Stretches the picture.
    void setContentSize(const Size& size) override;

    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }
    /// Directions of a mirrored copy, -1, 0 or 1 (the sign is kept).
    void setCopyFlipXDir(int direction);
    void setCopyFlipYDir(int direction);

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    BlendFunc getBlendFunc() const { return blend_; }
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    /// What is drawn, in the node's own space, up to date.
    const TexturedRect& getPicture();
    /// Has the picture's corners computed anew at the next draw.
    void setDirty(bool dirty) { pictureDirty_ = dirty; }
    bool isDirty() const { return pictureDirty_; }

    /// A material replaces the shader, and where it says so the blend function, while it is enabled.
    void setCustomMaterial(const std::string& path);
    void setCustomMaterial(Material* material);
    Material* getCustomMaterial() const;
    void setMaterialEnable(bool enable);
    bool getMaterialEnable() const;
    /// Makes materials from files for setCustomMaterial(path). Installed by the layer that knows the file
    /// format.
    using MaterialLoader = Material* (*)(const std::string& path);
    static void setMaterialLoader(MaterialLoader loader);

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ~Sprite() override;

    /// The frame of that name, where EngineConfig wants it also made from the picture file of that name.
    /// Null, with a log line, when there is none.
    static SpriteFrame* frameNamed(const std::string& name);

    /// Applies the material, or restores the sprite's own program state, before a draw command is queued.
    void applyMaterial();

    RefPtr<SpriteFrame> frame_;
    RefPtr<Texture> texture_;
    BlendFunc blend_;

private:
    struct MaterialSlot;

    void updatePicture();
    void updatePictureColor();

    // First what every frame reads.
    std::unique_ptr<MaterialSlot> material_;
    TexturedRect picture_;
    bool pictureDirty_ = true;

    bool rotated_ = false;
    bool flippedX_ = false;
    bool flippedY_ = false;
    bool opacityModifyRGB_ = true;
    int8_t copyFlipX_ = 0;
    int8_t copyFlipY_ = 0;
    Rect rect_;
    Vec2 offset_;
    Size untrimmedSize_;
};

}  // namespace engine
