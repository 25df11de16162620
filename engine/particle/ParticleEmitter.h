#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"
#include "engine/particle/ParticleData.h"
#include "engine/scene/Node.h"

namespace engine {

class ParticleEmitter;
class Texture;

/// The settings and state shared by all particle systems of one kind.
struct ParticleKind {
    /// If true, a property list's texture name is looked up as a sprite frame first, then as an image file.
    const bool prefersSpriteFrames = false;
    /// If true, showing a system restarts it and hiding it stops it, regardless of EngineConfig.
    const bool alwaysRestartsWhenShown = false;
    /// Scales each system's maximum number of live particles.
    float countFactor = 1;
    /// The systems in the scene.
    RefVector<ParticleEmitter> running = {};

    /// Returns the running systems, cast to `System`. All of them must be of that class.
    template <typename System>
    std::vector<System*> listRunning() const {
        std::vector<System*> systems;
        for (ParticleEmitter* const system : running)
            systems.push_back(static_cast<System*>(system));
        return systems;
    }
};

/// Emits, moves and ages particles. Subclasses draw them.
///
/// A setting with a matching "Var" setting is randomized for each particle, between value - variance and
/// value + variance. The setters do not check the emitter mode. Per-particle settings affect only the
/// particles that are emitted after the change.
class ParticleEmitter : public Node {
public:
    // Emitter modes.
    static constexpr int gravityMode = 0;
    /// Particles circle the emitter.
    static constexpr int radiusMode = 1;

    // Position types, which decide what live particles follow when the node moves. Free particles stay
    // in world space.
    static constexpr int positionFree = 0;
    /// Particles follow the node's parent.
    static constexpr int positionRelative = 1;
    /// Particles follow the node.
    static constexpr int positionGrouped = 2;

    /// A duration that makes the system emit until it is stopped.
    static constexpr float endless = -1;
    /// An end size or end radius that keeps the start value for the particle's whole life.
    static constexpr float sameAsStart = -1;

    /// The upper limit on the number of particles in one system.
    static constexpr int maxParticles = 16384;

    /// Initializes the system with capacity for 150 particles.
    bool init() override;
    /// Allocates storage for `count` particles and resets the emitter mode, position type, blend function and
    /// auto-removal to their defaults. Returns false if `count` is negative or above maxParticles.
    virtual bool initWithTotalParticles(int count);
    /// Loads a property list in the format that particle editors export. A missing file is treated as
    /// an empty list.
    bool initWithFile(const std::string& file);
    /// Loads the settings from a property list. `textureFolder` is the folder that contains the texture,
    /// ending in "/", or "". Returns false for an invalid particle count, an unknown emitter type or a
    /// corrupt embedded texture.
    bool initWithDictionary(const ValueMap& dictionary, const std::string& textureFolder = {});

    // ---- Emission

    /// Restarts emission. Live particles disappear at once.
    virtual void resetSystem();
    /// Stops emission. Live particles continue until they expire.
    void stopSystem();
    virtual void start() { resetSystem(); }
    virtual void stop() { stopSystem(); }
    virtual bool isActive() const { return active_; }
    /// Suspends emission until resumeEmissions(). The particles that are skipped are not emitted later.
    virtual void pauseEmissions() { emissionsPaused_ = true; }
    virtual void resumeEmissions() { emissionsPaused_ = false; }
    virtual bool isPaused() const { return emissionsPaused_; }
    /// Makes the next frame emit a burst: as many seconds' worth of particles as the emission rate, up to the
    /// particle limit. Set the emission rate first. Passing false does nothing.
    void setEmitFirstFrameEnabled(bool enabled);
    /// Sets whether the system removes itself from its parent when its last particle dies.
    virtual void setAutoRemoveOnFinish(bool remove) { autoRemoveOnFinish_ = remove; }
    virtual bool isAutoRemoveOnFinish() const { return autoRemoveOnFinish_; }

    /// Emits `count` particles now, or as many as the storage can hold. Does nothing while
    /// emission is paused.
    virtual void addParticles(int count);
    int getParticleCount() const { return particleCount_; }
    /// Returns the emitter's position in the space that live particles follow: world space for positionFree,
    /// the parent's space for positionRelative, and always (0, 0) for positionGrouped.
    Vec2 getEmitterPosition() const;
    /// Returns the maximum number of live particles, before the kind's count factor is applied.
    virtual int getTotalParticles() const { return totalParticles_; }
    virtual void setTotalParticles(int count) { totalParticles_ = count; }
    bool isFull() const { return particleCount_ == totalParticles_; }

    // ---- Scene lifecycle

    void update(float dt) override;
    /// Runs an update without advancing time, so that changed settings become visible.
    virtual void updateWithNoTime() { update(0); }
    void onEnter() override;
    void onExit() override;
    void setVisible(bool visible) override;
    /// Shows or hides the system without restarting or stopping it.
    virtual void setVisibleOnly(bool visible) { Node::setVisible(visible); }
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    // ---- Texture and blending

    virtual void setTexture(Texture* texture);
    virtual Texture* getTexture() const { return texture_.get(); }
    /// Uses part of a texture for the particles. The parameters mean the same as in SpriteFrame.
    virtual void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                    const Size& untrimmedSize);
    virtual void setBlendFunc(BlendFunc blend);
    /// Returns the blend function in effect, which is additive while the system is faded to a low opacity.
    virtual BlendFunc getBlendFunc() const;
    virtual void setBlendAdditive(bool additive);
    virtual bool isBlendAdditive() const { return getBlendFunc() == BlendFunc::additive; }
    /// Switches from premultiplied to straight-alpha blending if the texture is not premultiplied.
    virtual void updateBlendFunc();
    void setOpacityModifyRGB(bool modify) override { opacityModifyRGB_ = modify; }
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }

    // ---- Settings for both modes, in seconds, points and degrees. The angle is measured counter-clockwise
    // from the x axis.

    void setDuration(float duration) { duration_ = duration; }
    float getDuration() const { return duration_; }
    /// Sets the number of particles emitted per second.
    void setEmissionRate(float rate) { emissionRate_ = rate; }
    float getEmissionRate() const { return emissionRate_; }
    void setEmitterMode(int mode) { emitterMode_ = mode; }
    int getEmitterMode() const { return emitterMode_; }
    void setPositionType(int type) { positionType_ = type; }
    int getPositionType() const { return positionType_; }
    /// Sets the position at which particles are emitted, in node space.
    void setSourcePosition(Vec2 position) { sourcePosition_ = position; }
    Vec2 getSourcePosition() const { return sourcePosition_; }
    void setPosVar(Vec2 variance) { posVar_ = variance; }
    Vec2 getPosVar() const { return posVar_; }
    void setLife(float life) { life_ = life; }
    float getLife() const { return life_; }
    void setLifeVar(float variance) { lifeVar_ = variance; }
    float getLifeVar() const { return lifeVar_; }
    void setAngle(float angle) { angle_ = angle; }
    float getAngle() const { return angle_; }
    void setAngleVar(float variance) { angleVar_ = variance; }
    float getAngleVar() const { return angleVar_; }
    void setStartSize(float size) { startSize_ = size; }
    float getStartSize() const { return startSize_; }
    void setStartSizeVar(float variance) { startSizeVar_ = variance; }
    float getStartSizeVar() const { return startSizeVar_; }
    void setEndSize(float size) { endSize_ = size; }
    float getEndSize() const { return endSize_; }
    void setEndSizeVar(float variance) { endSizeVar_ = variance; }
    float getEndSizeVar() const { return endSizeVar_; }
    void setStartColor(const Color4F& color) { colors_.start = color; }
    const Color4F& getStartColor() const { return colors_.start; }
    void setStartColorVar(const Color4F& variance) { colors_.startVar = variance; }
    const Color4F& getStartColorVar() const { return colors_.startVar; }
    void setEndColor(const Color4F& color) { colors_.end = color; }
    const Color4F& getEndColor() const { return colors_.end; }
    void setEndColorVar(const Color4F& variance) { colors_.endVar = variance; }
    const Color4F& getEndColorVar() const { return colors_.endVar; }
    void setStartSpin(float spin) { startSpin_ = spin; }
    float getStartSpin() const { return startSpin_; }
    void setStartSpinVar(float variance) { startSpinVar_ = variance; }
    float getStartSpinVar() const { return startSpinVar_; }
    void setEndSpin(float spin) { endSpin_ = spin; }
    float getEndSpin() const { return endSpin_; }
    void setEndSpinVar(float variance) { endSpinVar_ = variance; }
    float getEndSpinVar() const { return endSpinVar_; }

    // ---- Gravity mode

    virtual void setGravity(Vec2 gravity) { gravity_ = gravity; }
    virtual Vec2 getGravity() const { return gravity_; }
    virtual void setSpeed(float speed) { speed_ = speed; }
    virtual float getSpeed() const { return speed_; }
    virtual void setSpeedVar(float variance) { speedVar_ = variance; }
    virtual float getSpeedVar() const { return speedVar_; }
    /// Sets the acceleration away from the emitter.
    virtual void setRadialAccel(float acceleration) { radialAccel_ = acceleration; }
    virtual float getRadialAccel() const { return radialAccel_; }
    virtual void setRadialAccelVar(float variance) { radialAccelVar_ = variance; }
    virtual float getRadialAccelVar() const { return radialAccelVar_; }
    /// Sets the acceleration counter-clockwise around the emitter.
    virtual void setTangentialAccel(float acceleration) { tangentialAccel_ = acceleration; }
    virtual float getTangentialAccel() const { return tangentialAccel_; }
    virtual void setTangentialAccelVar(float variance) { tangentialAccelVar_ = variance; }
    virtual float getTangentialAccelVar() const { return tangentialAccelVar_; }
    /// Sets whether each particle starts out rotated towards its initial direction of travel.
    virtual void setRotationIsDir(bool isDirection) { rotationIsDir_ = isDirection; }
    virtual bool getRotationIsDir() const { return rotationIsDir_; }

    // ---- Radius mode

    virtual void setStartRadius(float radius) { startRadius_ = radius; }
    virtual float getStartRadius() const { return startRadius_; }
    virtual void setStartRadiusVar(float variance) { startRadiusVar_ = variance; }
    virtual float getStartRadiusVar() const { return startRadiusVar_; }
    virtual void setEndRadius(float radius) { endRadius_ = radius; }
    virtual float getEndRadius() const { return endRadius_; }
    virtual void setEndRadiusVar(float variance) { endRadiusVar_ = variance; }
    virtual float getEndRadiusVar() const { return endRadiusVar_; }
    virtual void setRotatePerSecond(float degrees) { rotatePerSecond_ = degrees; }
    virtual float getRotatePerSecond() const { return rotatePerSecond_; }
    virtual void setRotatePerSecondVar(float variance) { rotatePerSecondVar_ = variance; }
    virtual float getRotatePerSecondVar() const { return rotatePerSecondVar_; }

protected:
    /// `kind` must outlive the system.
    explicit ParticleEmitter(ParticleKind& kind);
    ~ParticleEmitter() override;

    /// Returns the current maximum number of live particles, with the kind's count factor applied.
    int getParticleLimit() const;
    /// Updates the geometry from the particle data. Called at the end of every update.
    virtual void updateParticleQuads() {}
    /// Called after updateParticleQuads() if the node is visible.
    virtual void postStep() {}
    /// Called when the system is about to leave the scene, while its updates and children are still running.
    virtual void notifyExit() {}

    /// Returns the file name that was passed to initWithFile(), or "".
    const std::string& getPlistFile() const { return plistFile_; }

    /// Allocates storage for `count` particles. A subclass with storage of its own allocates that first, so
    /// that no storage is ever smaller than the capacity of `particles_`.
    virtual void allocateParticles(int count) { particles_.allocate(count); }
    /// Copies everything that is known about a particle to another slot.
    virtual void copyParticle(int from, int to) { particles_.copyParticle(from, to); }

    // These steps and members are for subclasses that implement their own update.

    /// Returns how many more particles may be alive.
    int getRoom() const;
    /// Advances the emission's clock, and stops the system when the duration is over.
    void countEmissionTime(float dt);
    /// Ages the particles and removes the dead ones. Returns false if the system then removed itself
    /// from its parent.
    bool ageParticles(float dt);
    /// Changes each particle's direction by `acceleration` and by its radial and tangential accelerations.
    void accelerate(Vec2 acceleration, float dt);
    void moveByDirection(float dt);
    void moveByRadius(float dt);
    void changeColors(float dt);

    ParticleData particles_;
    int particleCount_ = 0;
    int totalParticles_ = 0;
    bool active_ = true;
    bool emissionsPaused_ = false;
    bool autoRemoveOnFinish_ = false;
    bool rotationIsDir_ = false;
    bool opacityModifyRGB_ = false;
    float elapsed_ = 0;
    // Accumulated emission time, in seconds, that has not produced a particle yet.
    float emitCounter_ = 0;
    // 1 or -1. Multiplies the particles' movement: both axes in gravity mode, only y in radius mode.
    int yCoordFlipped_ = 1;

    float duration_ = 0;
    float emissionRate_ = 0;
    int emitterMode_ = gravityMode;
    int positionType_ = positionFree;
    Vec2 sourcePosition_;
    Vec2 posVar_;
    float life_ = 0;
    float lifeVar_ = 0;
    float angle_ = 0;
    float angleVar_ = 0;
    float startSize_ = 0;
    float startSizeVar_ = 0;
    float endSize_ = 0;
    float endSizeVar_ = 0;
    float startSpin_ = 0;
    float startSpinVar_ = 0;
    float endSpin_ = 0;
    float endSpinVar_ = 0;

    struct Colors {
        Color4F start{0, 0, 0, 0};
        Color4F startVar{0, 0, 0, 0};
        Color4F end{0, 0, 0, 0};
        Color4F endVar{0, 0, 0, 0};
    };
    /// Returns the colours for new particles, darkened by `fadingOpacity_`.
    Colors getFadedColors() const;
    Colors colors_;

    Vec2 gravity_;
    float speed_ = 0;
    float speedVar_ = 0;
    float radialAccel_ = 0;
    float radialAccelVar_ = 0;
    float tangentialAccel_ = 0;
    float tangentialAccelVar_ = 0;

    float startRadius_ = 0;
    float startRadiusVar_ = 0;
    float endRadius_ = 0;
    float endRadiusVar_ = 0;
    float rotatePerSecond_ = 0;
    float rotatePerSecondVar_ = 0;

private:
    // Steps of initWithDictionary().
    void readLooks(const ValueMap& dictionary);
    bool readMotion(const ValueMap& dictionary);
    bool readTexture(const ValueMap& dictionary, const std::string& textureFolder);
    bool readEmbeddedTexture(const std::string& data, const std::string& name);

    void emit(float dt);
    void removeDeadParticles();
    void changeShapes(float dt);

    ParticleKind& kind_;
    RefPtr<Texture> texture_;
    BlendFunc blend_;
    std::string plistFile_;
    std::string plistPath_;

    // The parent's displayed opacity if EngineConfig makes particles fade with it, otherwise 255.
    uint8_t fadingOpacity_ = 255;
};

}  // namespace engine
