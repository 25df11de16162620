#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/EngineConfig.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Strings.h"
#include "engine/particle/ParticleEmitter.h"
#include "engine/particle/ParticleQuads.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"

namespace engine {

/// Draws the particles of `System`, a subclass of ParticleEmitter, as quads. It can also look up its sprite
/// frame again after textures have been merged. `Quads` is the class that derives from this one.
template <typename Quads, typename System>
class QuadParticleSystem : public System {
public:
    /// Creates an empty system with capacity for 150 particles.
    static Quads* create() { return engine::create<Quads>(); }
    /// Loads a system from a property list. Returns null if the file's content is invalid.
    static Quads* create(const std::string& file) {
        return createWith<Quads>(&ParticleEmitter::initWithFile, file);
    }
    static Quads* create(const ValueMap& dictionary) {
        return createWith<Quads>(&ParticleEmitter::initWithDictionary, dictionary, std::string());
    }
    static Quads* createWithTotalParticles(int count) {
        return createWith<Quads>(&ParticleEmitter::initWithTotalParticles, count);
    }

    /// Sets the maximum number of particles and restarts the system. Also sets the emission rate
    /// that sustains this number, unless EngineConfig says to keep the rate. Ignores a count below 0
    /// or above maxParticles.
    void setTotalParticles(int count) override {
        if (count < 0 || count > System::maxParticles)
            return;
        // An empty system also gives back spare room: most of those in scene files have only a few particles.
        if (static_cast<size_t>(count) > this->particles_.getCapacity() || this->getParticleCount() == 0)
            this->allocateParticles(count);
        System::setTotalParticles(count);
        if (!EngineConfig::isCCBParticleUseEmitrate())
            this->setEmissionRate(static_cast<float>(count) / this->getLife());
        this->resetSystem();
    }

    /// Shows the whole texture.
    void setTexture(Texture* texture) override {
        displayFrame_ = nullptr;
        const Size size = texture ? texture->getContentSize() : Size();
        setTextureWithRect(texture, {{}, size}, false, {}, size);
    }
    void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                            const Size& untrimmedSize) override {
        System::setTexture(texture);
        frames_.assign(1, {texture, rect, rotated, offset, untrimmedSize});
    }
    void setDisplayFrame(SpriteFrame* frame) {
        if (!frame)
            return;
        displayFrame_ = frame;
        setTextureWithRect(frame->getTexture(), frame->getRectInPixels(), frame->isRotated(),
                           frame->getOffsetInPixels(), frame->getOriginalSizeInPixels());
    }
    /// Returns the frame that setDisplayFrame() was last given, or null if a whole texture is shown.
    const SpriteFrame* getDisplayFrame() const { return displayFrame_.get(); }
    /// Resets the texture rectangle to the whole texture.
    void updateTexCoords() {
        if (this->getTexture())
            setTexture(this->getTexture());
    }

    /// Stores the name of the displayed frame and the sheets that it may come from, for
    /// resetTextureByKeyInfo(). That function does nothing unless `enabled` is true.
    void setParticlyKeyInfo(bool enabled, const std::string& frameName, const std::set<std::string>& sheets) {
        keyInfoEnabled_ = enabled;
        keyFrameName_ = frameName;
        keySheets_ = sheets;
    }

    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override {
        if (!frames_.empty())
            quads_.draw(renderer, *this, this->getParticleCount(), transform, flags);
    }
    /// Returns one quad per particle slot, with the quads of live particles first.
    const std::vector<Quad>& getQuads() const { return quads_.getQuads(); }

    /// Returns the system's class, tag and capacity in a form for logs.
    std::string getDescription() const {
        return format("<%s | Tag = %d, Total Particles = %d>", Quads::className, this->getTag(),
                      this->getTotalParticles());
    }

protected:
    void allocateParticles(int count) override {
        quads_.allocate(count);
        System::allocateParticles(count);
    }
    void updateParticleQuads() override {
        const ParticleData& particles = this->particles_;
        quads_.update(*this, particles, {frames_, particles.size, particles.size}, this->getParticleCount());
    }

    /// Shows the frame named in setParticlyKeyInfo(), taken from one of `sheets`. Returns false if none of
    /// them has it or the key info is disabled.
    bool showKeyFrameFrom(const std::set<std::string>& sheets) {
        SpriteFrame* const frame =
            keyInfoEnabled_ ? SpriteFrameCache::getInstance()->getSpriteFrameByName(keyFrameName_, sheets)
                            : nullptr;
        setDisplayFrame(frame);
        return frame != nullptr;
    }

    const std::set<std::string>& getKeySheets() const { return keySheets_; }

    ParticleQuads quads_;
    // The images that particles can show. Nothing is drawn without one.
    std::vector<ParticleFrame> frames_;

private:
    RefPtr<SpriteFrame> displayFrame_;
    std::set<std::string> keySheets_;
    std::string keyFrameName_;
    bool keyInfoEnabled_ = false;
};

}  // namespace engine
