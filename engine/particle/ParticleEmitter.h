#pragma once

#include <string>
#include <vector>

#include "engine/base/Value.h"
#include "engine/particle/ParticleData.h"
#include "engine/scene/Node.h"

namespace engine {

class ParticleEmitter;
class Texture;

/// What all particle systems of one kind share.
struct ParticleKind {
    /// The texture name of a property list may be a sprite frame, which then wins over a picture file.
    const bool prefersSpriteFrames = false;
    /// Showing a system restarts it and hiding stops it, whatever EngineConfig says.
    const bool alwaysRestartsWhenShown = false;
    /// Scales how many particles each system may have alive.
    float countFactor = 1;
    /// The systems in the scene.
    RefVector<ParticleEmitter> running = {};

    /// Those systems as the class that they all are.
    template <typename System>
    std::vector<System*> listRunning() const {
        std::vector<System*> systems;
        for (ParticleEmitter* const system : running)
            systems.push_back(static_cast<System*>(system));
        return systems;
    }
};

/// Bears, moves and ages particles; what they look like is the subclass's matter.
///
/// Each setting with a "Var" beside it is drawn anew for every particle, from value - variance to value +
/// variance. No setting checks the emitter mode, and changes reach particles born later.
class ParticleEmitter : public Node {
public:
    // Emitter modes.
    static constexpr int gravityMode = 0;
    /// Particles circle the emitter.
    static constexpr int radiusMode = 1;

    // Position types: what live particles stay with when the node moves.
    static constexpr int positionFree = 0;
    /// The node's parent.
    static constexpr int positionRelative = 1;
    /// The node.
    static constexpr int positionGrouped = 2;

    /// As duration: emits until stopped.
    static constexpr float endless = -1;
    /// As end size or end radius: stays as at birth.
    static constexpr float sameAsStart = -1;

    /// No system may have more.
    static constexpr int maxParticles = 16384;

    /// Room for 150 particles.
    bool init() override;
    /// Makes room and gives the settings their first values. False for a negative count and one above
    /// maxParticles.
    virtual bool initWithTotalParticles(int count);
    /// Reads a property list as particle designers write it. A missing file reads as an empty list.
    bool initWithFile(const std::string& file);
    /// `textureFolder` is where the texture stands, ending in "/", or "". False for an unknown emitter type
    /// and for a damaged embedded texture.
    bool initWithDictionary(const ValueMap& dictionary, const std::string& textureFolder = {});

    // ---- Emission

    /// Restarts emission. Live particles die with the next update.
    void resetSystem();
    /// Live particles go on.
    void stopSystem();
    virtual void start() { resetSystem(); }
    virtual void stop() { stopSystem(); }
    virtual bool isActive() const { return active_; }
    /// Between these two no particle is born; nothing is made up for afterwards.
    virtual void pauseEmissions() { emissionsPaused_ = true; }
    virtual void resumeEmissions() { emissionsPaused_ = false; }
    virtual bool isPaused() const { return emissionsPaused_; }
    /// The first frame emits as many as may live. Set the emission rate before.
    void setEmitFirstFrameEnabled(bool enabled);
    /// Leaves its parent when the last particle died.
    virtual void setAutoRemoveOnFinish(bool remove) { autoRemoveOnFinish_ = remove; }
    virtual bool isAutoRemoveOnFinish() const { return autoRemoveOnFinish_; }

    /// Bears that many particles now, or as many as there is room for. Nothing while paused.
    void addParticles(int count);
    int getParticleCount() const { return particleCount_; }
    /// Where the emitter is, in the space that live particles stay with: the world, the parent or, then
    /// always 0, the node.
    Vec2 getEmitterPosition() const;
    /// How many may live at once.
    virtual int getTotalParticles() const { return totalParticles_; }
    virtual void setTotalParticles(int count) { totalParticles_ = count; }
    bool isFull() const { return particleCount_ == totalParticles_; }

    // ---- Life in the scene

    void update(float dt) override;
    /// Shows changed settings without letting time pass.
    virtual void updateWithNoTime() { update(0); }
    void onEnter() override;
    void onExit() override;
    void setVisible(bool visible) override;
    /// Neither restarts nor stops.
    virtual void setVisibleOnly(bool visible) { Node::setVisible(visible); }
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    // ---- Texture and blending

    virtual void setTexture(Texture* texture);
    virtual Texture* getTexture() const { return texture_.get(); }
    /// A part of a texture, told as sprite frames tell it.
    virtual void setTextureWithRect(Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                                    const Size& untrimmedSize);
    virtual void setBlendFunc(BlendFunc blend);
    /// What the particles are drawn with at the moment: faint ones may be drawn additively.
    virtual BlendFunc getBlendFunc() const;
    virtual void setBlendAdditive(bool additive);
    virtual bool isBlendAdditive() const { return getBlendFunc() == BlendFunc::additive; }
    /// Fits the premultiplied blend function to the texture.
    virtual void updateBlendFunc();
    void setOpacityModifyRGB(bool modify) override { opacityModifyRGB_ = modify; }
    bool isOpacityModifyRGB() const override { return opacityModifyRGB_; }

    // ---- Settings of both modes. Seconds, points, degrees; the angle runs counter-clockwise from the x
    // axis.

    void setDuration(float duration) { duration_ = duration; }
    float getDuration() const { return duration_; }
    /// Particles a second.
    void setEmissionRate(float rate) { emissionRate_ = rate; }
    float getEmissionRate() const { return emissionRate_; }
    void setEmitterMode(int mode) { emitterMode_ = mode; }
    int getEmitterMode() const { return emitterMode_; }
    void setPositionType(int type) { positionType_ = type; }
    int getPositionType() const { return positionType_; }
    /// Where particles are born, in node space.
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
    /// Away from the emitter.
    virtual void setRadialAccel(float acceleration) { radialAccel_ = acceleration; }
    virtual float getRadialAccel() const { return radialAccel_; }
    virtual void setRadialAccelVar(float variance) { radialAccelVar_ = variance; }
    virtual float getRadialAccelVar() const { return radialAccelVar_; }
    /// Counter-clockwise about the emitter.
    virtual void setTangentialAccel(float acceleration) { tangentialAccel_ = acceleration; }
    virtual float getTangentialAccel() const { return tangentialAccel_; }
    virtual void setTangentialAccelVar(float variance) { tangentialAccelVar_ = variance; }
    virtual float getTangentialAccelVar() const { return tangentialAccelVar_; }
    /// Particles point where they first fly.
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
    /// `kind` outlives the system.
    explicit ParticleEmitter(ParticleKind& kind);
    ~ParticleEmitter() override;

    /// Makes a System by one of the init operations above. Returns it, owned by the release pool, or null.
    template <typename System, typename... Parameters, typename... Arguments>
    static System* make(bool (ParticleEmitter::*initialise)(Parameters...), const Arguments&... arguments) {
        const RefPtr<System> system = adopt(new System());
        if (!(system.get()->*initialise)(arguments...))
            return nullptr;
        system->retain();
        system->autorelease();
        return system.get();
    }

    /// How many may live at the moment.
    int getParticleLimit() const;
    /// Brings what is drawn up to date with the particles; called at the end of every update.
    virtual void updateParticleQuads() {}
    /// Called after that while the node is visible.
    virtual void postStep() {}
    /// The system leaves the scene; its updates and children still run.
    virtual void notifyExit() {}

    /// The file's name as the caller gave it to initWithFile(), or "".
    const std::string& getPlistFile() const { return plistFile_; }

    // For subclasses with a step of their own.

    ParticleData particles_;
    int particleCount_ = 0;
    int totalParticles_ = 0;
    bool active_ = true;
    bool emissionsPaused_ = false;
    bool autoRemoveOnFinish_ = false;
    bool rotationIsDir_ = false;
    bool opacityModifyRGB_ = false;
    float elapsed_ = 0;
    // Seconds of emission that no particle was born for yet.
    float emitCounter_ = 0;
    // 1 or -1; multiplies the way that particles go.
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
    /// The colours that particles are born with now.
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
    /// False when the system left its parent with its last particle.
    bool removeDeadParticles(float dt);
    void moveByGravity(float dt);
    void moveByRadius(float dt);
    void changeLooks(float dt);

    ParticleKind& kind_;
    RefPtr<Texture> texture_;
    BlendFunc blend_;
    std::string plistFile_;
    std::string plistPath_;

    // The parent's displayed opacity, where EngineConfig lets particles follow it.
    uint8_t fadingOpacity_ = 255;
};

}  // namespace engine
