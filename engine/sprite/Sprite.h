#pragma once

#include <memory>
#include <string>

#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"

namespace engine {

class Material;
class SpriteFrame;
class Texture;

/// A node that shows one image. An empty sprite is valid and draws nothing.
class Sprite : public Node {
public:
    static Sprite* create();
    /// Returns null if neither the image nor its replacement (see TextureCache) can be loaded.
    static Sprite* create(const std::string& file);
    /// Creates a sprite that shows `rect`, which is in pixels from the texture's upper left corner.
    static Sprite* createWithTexture(Texture* texture, const Rect& rect);
    static Sprite* createWithTexture(Texture* texture);
    static Sprite* createWithSpriteFrame(SpriteFrame* frame);
    static Sprite* createWithSpriteFrameName(const std::string& name);

    Sprite();
    bool init() override;
    /// Sets the image. These four may also be called on a sprite in use, which keeps its parent and position.
    /// They return false and keep the old image if the new one cannot be found.
    bool initWithFile(const std::string& file);
    bool initWithTexture(Texture* texture, const Rect& rect);
    bool initWithSpriteFrame(SpriteFrame* frame);
    bool initWithSpriteFrameName(const std::string& name);

    /// Shows another frame and resizes the sprite to the frame's untrimmed size. If the texture changes, the
    /// blend function is reset to suit it. An unknown name or a null frame is logged and changes nothing.
    virtual void setSpriteFrame(const std::string& name);
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// Returns the current frame, or null if the sprite shows a plain texture.
    SpriteFrame* getSpriteFrame() const { return frame_.get(); }

    /// Replaces the texture but keeps the texture rectangle.
    virtual void setTexture(Texture* texture);
    /// Shows a whole image file. Does nothing if it cannot be loaded.
    void setTexture(const std::string& file);
    Texture* getTexture() const { return texture_.get(); }
    /// Sets the part of the texture to show. The content size becomes `untrimmedSize`, or else the
    /// size of `rect`.
    void setTextureRect(const Rect& rect);
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    const Rect& getTextureRect() const { return rect_; }

    /// Stretches the image to the given size.
    void setContentSize(const Size& size) override;

    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return flippedX_; }
    bool isFlippedY() const { return flippedY_; }
    /// Stores the direction of a mirrored copy as its sign: -1, 0 or 1. It does not affect drawing.
    void setCopyFlipXDir(int direction);
    void setCopyFlipYDir(int direction);

    void setBlendFunc(BlendFunc blend) { blend_ = blend; }
    BlendFunc getBlendFunc() const { return blend_; }
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }
    void updateDisplayedColor(Color3B parentColor) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    /// Returns the rectangle that is drawn, in node space, updating it first if necessary.
    const TexturedRect& getPicture();

    /// Sets the material, which replaces the shader while setMaterialEnable() is on. A material may also set
    /// the blend function, which is not restored when the material is disabled.
    void setCustomMaterial(const std::string& path);
    void setCustomMaterial(Material* material);
    Material* getCustomMaterial() const;
    void setMaterialEnable(bool enable);
    bool getMaterialEnable() const;
    /// Loads a material file for setCustomMaterial(path). Installed by the layer that knows the file format.
    using MaterialLoader = Material* (*)(const std::string& path);
    static void setMaterialLoader(MaterialLoader loader);

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

    /// Returns the cached frame with this name. If EngineConfig allows it, an unknown name is loaded as an
    /// image file and cached. Logs a message and returns null if there is no such frame.
    static SpriteFrame* frameNamed(const std::string& name);

protected:
    ~Sprite() override;

    /// Applies the material, or restores the sprite's own program state, before a draw command is queued.
    void applyMaterial();

    RefPtr<SpriteFrame> frame_;
    RefPtr<Texture> texture_;
    BlendFunc blend_;

private:
    struct MaterialSlot;

    void updatePicture();
    void updatePictureColor();

    // The members that are read every frame come first.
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
