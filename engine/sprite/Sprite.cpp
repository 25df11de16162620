/*
 * Shows one rectangle of a texture as a scene node. Creating a sprite from a file, texture or
 * frame leads to setTexture() and setTextureRect(), which record what to show and mark the picture
 * dirty. The corners and texture coordinates are worked out in getPicture(), when draw() or
 * another caller asks for them. The colour takes another path: updatePictureColor() writes it
 * straight into the same picture. A custom material lives in a separately allocated slot, and
 * applyMaterial() puts its program state in place before the rectangle is queued.
 */
#include "engine/sprite/Sprite.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/sprite/TextureMapping.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine/texture/Texture.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

// Shared by all sprites. While it is null, setCustomMaterial(path) falls back to
// Material::createWithFilename().
Sprite::MaterialLoader materialLoader = nullptr;

// A null texture gives an empty rectangle, so callers can pass on a failed load and leave the
// check to initWithTexture().
Rect wholePicture(const Texture* texture) {
    return texture ? Rect({}, texture->getContentSize()) : Rect();
}

}  // namespace

// Allocated by the first call that sets or enables a material, so other sprites carry only a null
// pointer.
struct Sprite::MaterialSlot {
    RefPtr<Material> material;
    // The program state that the sprite had before the material was applied.
    RefPtr<GLProgramState> ownState;
    // A null ownState alone could not tell "not saved yet" from "saved, and there was none".
    bool ownStateSaved = false;
    bool enabled = false;
};

Sprite* Sprite::create() {
    return engine::create<Sprite>();
}

Sprite* Sprite::create(const std::string& file) {
    Sprite* sprite = create();
    return sprite->initWithFile(file) ? sprite : nullptr;
}

Sprite* Sprite::createWithTexture(Texture* texture, const Rect& rect) {
    Sprite* sprite = create();
    return sprite->initWithTexture(texture, rect) ? sprite : nullptr;
}

Sprite* Sprite::createWithTexture(Texture* texture) {
    return createWithTexture(texture, wholePicture(texture));
}

Sprite* Sprite::createWithSpriteFrame(SpriteFrame* frame) {
    Sprite* sprite = create();
    return sprite->initWithSpriteFrame(frame) ? sprite : nullptr;
}

Sprite* Sprite::createWithSpriteFrameName(const std::string& name) {
    Sprite* sprite = create();
    return sprite->initWithSpriteFrameName(name) ? sprite : nullptr;
}

Sprite::Sprite() {
    Node::setAnchorPoint({0.5f, 0.5f});
}

Sprite::~Sprite() = default;

bool Sprite::init() {
    return Node::init();
}

bool Sprite::initWithFile(const std::string& file) {
    Texture* texture = Director::getInstance()->getTextureCache()->addImage(file);
    return initWithTexture(texture, wholePicture(texture));
}

bool Sprite::initWithTexture(Texture* texture, const Rect& rect) {
    if (!texture)
        return false;
    flippedX_ = flippedY_ = false;
    // An earlier trimmed frame may have left an offset. Neither call below resets it, and it would
    // shift the new picture.
    offset_ = {};
    setTexture(texture);
    setTextureRect(rect);
    return true;
}

bool Sprite::initWithSpriteFrame(SpriteFrame* frame) {
    if (!frame)
        return false;
    flippedX_ = flippedY_ = false;
    setSpriteFrame(frame);
    return true;
}

bool Sprite::initWithSpriteFrameName(const std::string& name) {
    return initWithSpriteFrame(frameNamed(name));
}

SpriteFrame* Sprite::frameNamed(const std::string& name) {
    SpriteFrameCache* cache = SpriteFrameCache::getInstance();
    SpriteFrame* frame = cache->findSpriteFrameByName(name);
    // Once the image has been added under its name, later requests for that name find it in the
    // cache.
    if (!frame && EngineConfig::getAutoAddSingleImage2Cache()) {
        frame = SpriteFrame::create(name);
        cache->addSpriteFrame(frame, name);
    }
    if (!frame)
        log("Sprite: no frame %s", name.c_str());
    return frame;
}

void Sprite::setSpriteFrame(const std::string& name) {
    // frameNamed() has already logged an unknown name, so null is not passed on to be logged
    // again.
    if (SpriteFrame* frame = frameNamed(name))
        setSpriteFrame(frame);
}

void Sprite::setSpriteFrame(SpriteFrame* frame) {
    if (!frame) {
        log("Sprite: a null frame changes nothing");
        return;
    }
    // Keeps the frame alive: setTexture() clears frame_, which may hold the last reference to this
    // very frame.
    const RefPtr<SpriteFrame> shown = frame;
    if (frame->getTexture() != texture_.get())
        setTexture(frame->getTexture());
    // Must follow setTexture(), which sets frame_ to null.
    frame_ = shown;
    if (material_ && material_->material)
        material_->material->setParamsTexture(frame);
    offset_ = frame->getOffsetInPixels();
    setTextureRect(frame->getRectInPixels(), frame->isRotated(), frame->getOriginalSizeInPixels());
    // setTextureRect() has just set the content size in pixels. Only the content size changes
    // here, while untrimmedSize_ stays in pixels, so updatePicture() scales by the quotient: 100
    // pixels shown at a size of 50 are stretched by 0.5.
    if (frame->getScaleRatio() != 1)
        setContentSize(frame->getOriginalSize());
}

void Sprite::setTexture(Texture* texture) {
    // Dropped even if the texture stays the same, because the sprite now counts as showing a plain
    // texture.
    frame_ = nullptr;
    if (texture == texture_.get())
        return;
    texture_ = texture;
    const bool premultiplied = !texture || texture->hasPremultipliedAlpha();
    // Overwrites an earlier setBlendFunc(), so a special blend function has to be set after the
    // texture changes.
    blend_ = premultiplied ? BlendFunc::premultiplied : BlendFunc::nonPremultiplied;
    setOpacityModifyRGB(premultiplied);
    pictureDirty_ = true;
}

void Sprite::setTexture(const std::string& file) {
    Texture* texture = Director::getInstance()->getTextureCache()->addImage(file);
    if (!texture)
        return;
    // The flips are kept here, unlike in initWithFile().
    offset_ = {};
    setTexture(texture);
    setTextureRect(wholePicture(texture));
}

void Sprite::setTextureRect(const Rect& rect) {
    setTextureRect(rect, false, rect.size);
}

// The content size is reset as well, so a caller that wants the image stretched must call
// setContentSize() afterwards. For a rotated image, `rect` still has the unrotated size.
void Sprite::setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize) {
    rect_ = rect;
    rotated_ = rotated;
    untrimmedSize_ = untrimmedSize;
    setContentSize(untrimmedSize);
    pictureDirty_ = true;
}

void Sprite::setContentSize(const Size& size) {
    Node::setContentSize(size);
    pictureDirty_ = true;
}

void Sprite::setFlippedX(bool flipped) {
    // The |= keeps a mark that is already set; a plain assignment would lose an earlier change
    // when the flip stays the same.
    pictureDirty_ |= flipped != flippedX_;
    flippedX_ = flipped;
}

void Sprite::setFlippedY(bool flipped) {
    pictureDirty_ |= flipped != flippedY_;
    flippedY_ = flipped;
}

void Sprite::setCopyFlipXDir(int direction) {
    // For 7 this is 1 - 0 = 1, for -3 it is 0 - 1 = -1, and for 0 it is 0.
    const auto sign = static_cast<int8_t>((direction > 0) - (direction < 0));
    if (std::exchange(copyFlipX_, sign) != sign) {
        markTransformDirty();
        setContentSize(getContentSize());
    }
}

void Sprite::setCopyFlipYDir(int direction) {
    const auto sign = static_cast<int8_t>((direction > 0) - (direction < 0));
    if (std::exchange(copyFlipY_, sign) != sign) {
        markTransformDirty();
        setContentSize(getContentSize());
    }
}

void Sprite::setOpacityModifyRGB(bool modify) {
    opacityModifyRGB_ = modify;
    updatePictureColor();
}

void Sprite::updateDisplayedColor(Color3B parentColor) {
    // The base class goes first, so that updatePictureColor() reads the displayed colour after the
    // update.
    Node::updateDisplayedColor(parentColor);
    updatePictureColor();
}

void Sprite::updateDisplayedOpacity(uint8_t parentOpacity) {
    Node::updateDisplayedOpacity(parentOpacity);
    updatePictureColor();
}

void Sprite::setMaterialLoader(MaterialLoader loader) {
    materialLoader = loader;
}

void Sprite::setCustomMaterial(const std::string& path) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string fullPath = files->fullPathForFilename(path);
    if (fullPath.empty() || !files->isFileExist(fullPath)) {
        setCustomMaterial(nullptr);
        return;
    }
    // Pass the original path: shaders and images are resolved relative to it, not to where a package
    // stores the file.
    Material* material = materialLoader ? materialLoader(path) : Material::createWithFilename(fullPath);
    // A file that exists but yields no material leaves the current one in place, whereas a missing
    // file removes it.
    if (!material)
        return;
    material->setMaterialPath(path);
    setCustomMaterial(material);
}

void Sprite::setCustomMaterial(Material* material) {
    // Also covers null on a sprite without a slot, which then needs no allocation.
    if (material == getCustomMaterial())
        return;
    if (!material_)
        material_ = std::make_unique<MaterialSlot>();
    // The enabled flag and the saved program state stay in the slot. A replacement therefore takes
    // effect at the next draw, and after a removal applyMaterial() can still restore the sprite's
    // own state.
    material_->material = material;
    // Together with the same call in setSpriteFrame(), this lets the frame and the material be set
    // in either order.
    if (material && frame_)
        material->setParamsTexture(frame_.get());
}

Material* Sprite::getCustomMaterial() const {
    return material_ ? material_->material.get() : nullptr;
}

void Sprite::setMaterialEnable(bool enable) {
    if (!material_)
        material_ = std::make_unique<MaterialSlot>();
    material_->enabled = enable;
}

bool Sprite::getMaterialEnable() const {
    return material_ && material_->enabled;
}

void Sprite::applyMaterial() {
    if (!material_)
        return;
    MaterialSlot& slot = *material_;
    if (!slot.material || !slot.enabled) {
        if (slot.ownStateSaved && slot.ownState != getGLProgramState())
            setGLProgramState(slot.ownState.get());
        return;
    }

    const float dt = Director::getInstance()->getDeltaTime();
    // If several passes have a program state, the last one stays in place, and draw() queues a
    // single rectangle with it.
    for (const Technique* technique : slot.material->getTechniques()) {
        for (const Pass* pass : technique->passes) {
            if (GLProgramState* state = pass->getGLProgramState()) {
                // Saves the state once only. From the second draw on, getGLProgramState() would
                // return the material's state, and the sprite's own would be lost.
                if (!std::exchange(slot.ownStateSaved, true))
                    slot.ownState = getGLProgramState();
                setGLProgramState(state);
                if (slot.material->useBlendFunc())
                    blend_ = slot.material->getBlendFunc();
            }
            slot.material->updateUniformTime(dt);
        }
    }
}

void Sprite::draw(Renderer* renderer, const Mat4& transform, uint32_t) {
    // Sprites out of view return before applyMaterial(), so they do not advance their material's
    // time either.
    if (!texture_ || !renderer->checkVisibility(transform, contentSize_))
        return;
    // Must run before the arguments below are read, as it may change both the program state and
    // blend_.
    if (material_)
        applyMaterial();
    renderer->addTexturedRect(getGlobalZOrder(), texture_.get(), getGLProgramState(), blend_, getPicture(),
                              transform);
}

const TexturedRect& Sprite::getPicture() {
    if (pictureDirty_)
        updatePicture();
    return picture_;
}

void Sprite::updatePicture() {
    pictureDirty_ = false;

    // Position the trimmed rectangle within the untrimmed one, then stretch it to the content size.
    const float stretchX = untrimmedSize_.width > 0 ? contentSize_.width / untrimmedSize_.width : 0;
    const float stretchY = untrimmedSize_.height > 0 ? contentSize_.height / untrimmedSize_.height : 0;
    // The offset runs from the centre of the untrimmed image to the centre of the trimmed one, so
    // mirroring just negates it.
    const float offsetX = flippedX_ ? -offset_.x : offset_.x;
    const float offsetY = flippedY_ ? -offset_.y : offset_.y;
    // Example: untrimmed width 100, trimmed width 60, offset 5 and content width 200 give a
    // stretch of 2, left (5 + 20) * 2 = 50 and right 50 + 120 = 170. Flipped, left is (-5 + 20) *
    // 2 = 30 and right 150, the mirror image within 200.
    picture_.left = (offsetX + (untrimmedSize_.width - rect_.size.width) / 2) * stretchX;
    picture_.bottom = (offsetY + (untrimmedSize_.height - rect_.size.height) / 2) * stretchY;
    picture_.right = picture_.left + rect_.size.width * stretchX;
    picture_.top = picture_.bottom + rect_.size.height * stretchY;

    // The old texture coordinates may stay, since draw() queues nothing without a texture and
    // setTexture() marks the picture dirty when one arrives.
    if (!texture_)
        return;
    const TextureMapping mapping(rect_, rotated_, texture_->getContentSize());
    // The flags serve as coordinates 0 and 1. Unflipped, the top left corner reads (0, 0); flipped
    // in x, it reads (1, 0), the image's right edge. The mapping's y runs downwards, hence the
    // negated flippedY_ for the bottom corners.
    picture_.topLeft = mapping.at(flippedX_, flippedY_);
    picture_.topRight = mapping.at(!flippedX_, flippedY_);
    picture_.bottomLeft = mapping.at(flippedX_, !flippedY_);
    picture_.bottomRight = mapping.at(!flippedX_, !flippedY_);
}

void Sprite::updatePictureColor() {
    picture_.color = vertexColor(getDisplayedColor(), getDisplayedOpacity(), opacityModifyRGB_);
}

}  // namespace engine
