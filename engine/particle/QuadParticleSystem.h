#pragma once

#include <set>
#include <string>

#include "engine/base/EngineConfig.h"
#include "engine/particle/ParticleQuads.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"

namespace engine {

/// Draws the particles of a System (a subclass of ParticleEmitter) as quads, and lets it follow its sprite
/// frame into merged textures.
template <typename System>
class QuadParticleSystem : public System {
public:
    bool initWithTotalParticles(int count) override {
        if (!System::initWithTotalParticles(count))
            return false;
        quads_.allocate(this->particles_.getCapacity());
        return true;
    }

    /// Restarts. The emission rate becomes what keeps that many alive, unless EngineConfig keeps it. Counts
    /// below 0 and above maxParticles change nothing.
    void setTotalParticles(int count) override {
        if (count < 0 || count > System::maxParticles)
            return;
        if (static_cast<size_t>(count) > this->particles_.getCapacity()) {
            this->particles_.allocate(count);
            quads_.allocate(count);
        }
        System::setTotalParticles(count);
        if (!EngineConfig::isCCBParticleUseEmitrate())
            this->setEmissionRate(static_cast<float>(count) / this->getLife());
        this->resetSystem();
    }

    /// Shows the whole texture.
    void setTexture(Texture* texture) override {
        const Size size = texture ? texture->getContentSize() : Size();
        setTextureWithRect(texture, {{}, size}, false, {}, size);
    }
    void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                            const Size& untrimmedSize) override {
        System::setTexture(texture);
        quads_.setTextureRect(texture, rect, rotated, offset, untrimmedSize);
    }
    void setDisplayFrame(SpriteFrame* frame) {
        if (frame)
            setTextureWithRect(frame->getTexture(), frame->getRect(), frame->isRotated(), frame->getOffset(),
                               frame->getOriginalSize());
    }
    /// Back to the whole texture.
    void updateTexCoords() {
        if (this->getTexture())
            setTexture(this->getTexture());
    }

    /// The name of the shown frame and the sheets it may come from. resetTextureByKeyInfo() acts only when
    /// `enabled`.
    void setParticlyKeyInfo(bool enabled, const std::string& frameName, const std::set<std::string>& sheets) {
        keyInfoEnabled_ = enabled;
        keyFrameName_ = frameName;
        keySheets_ = sheets;
    }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        quads_.draw(renderer, *this, this->getParticleCount(), transform, flags);
    }
    /// One for each particle slot; those of live particles come first.
    const std::vector<Quad>& getQuads() const { return quads_.getQuads(); }

protected:
    void updateParticleQuads() override { quads_.update(*this, this->particles_, this->getParticleCount()); }

    /// Shows the stored frame as one of the sheets has it; false when none has, or without key info.
    bool showKeyFrameFrom(const std::set<std::string>& sheets) {
        SpriteFrame* const frame =
            keyInfoEnabled_ ? SpriteFrameCache::getInstance()->getSpriteFrameByName(keyFrameName_, sheets)
                            : nullptr;
        setDisplayFrame(frame);
        return frame != nullptr;
    }

    const std::set<std::string>& getKeySheets() const { return keySheets_; }

private:
    ParticleQuads quads_;
    std::set<std::string> keySheets_;
    std::string keyFrameName_;
    bool keyInfoEnabled_ = false;
};

}  // namespace engine
