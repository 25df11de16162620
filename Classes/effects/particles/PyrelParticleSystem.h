#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include <nlohmann/json_fwd.hpp>

#include "Classes/effects/particles/ParticleCurve.h"
#include "Classes/effects/particles/ParticleSystemModule.h"
#include "Classes/effects/particles/PyrelParticleDataExpansion.h"
#include "engine/files/FileCache.h"
#include "engine/particle/ParticleSystem.h"

namespace engine {
class Variation;
}

class TextureSheetAnimationModule;

/// A particle system that a JSON file describes. To the engine's emitter it adds separate widths and heights,
/// curves over a particle's life, bursts, depth, wind, sprite animation and modules. It only simulates;
/// PyrelParticleSystemQuad is the class that draws.
///
/// A system that is read from a property list instead, or set up by its setters, changes its particles evenly
/// over their lives. Their width and height are the size. In a system that a JSON file describes, the setters
/// of the size change only the width, unless the file locks the aspect ratio.
///
/// A key that is missing from a description, or has the wrong type, reads as 0, false or empty. The keys are
/// listed in PyrelParticleFile.cpp.
class PyrelParticleSystem : public engine::ParticleSystem {
public:
    using ExitCallback = std::function<void(const std::string& file, PyrelParticleSystem* system)>;

    /// Returns the description in `file`, which is read only if it is not in s_mapJson yet. It stays there
    /// until a hot update replaces the file. Returns null if the file is missing or is not JSON.
    static const nlohmann::json* loadDescription(const std::string& file);
    /// The parsed descriptions.
    static engine::FileCache<nlohmann::json>& s_mapJson;

    /// These apply a description to a new system. They return false if there is no valid JSON or its
    /// "maxParticles" is negative. A larger number than maxParticles is cut down to that.
    bool initWithJsonFile(const std::string& file);
    bool initWithJsonString(const std::string& text);
    bool initWithJsonData(const nlohmann::json& description);

    /// Takes `module` over. Does nothing, and leaves it with the caller, if there is one with the same flag.
    void addModule(std::unique_ptr<ParticleSystemModule>&& module);
    /// Returns the module, which lives as long as the system, or null if there is none.
    ParticleSystemModule* getModule(ParticleSystemModuleFlag flag) const;

    /// Sets the factor by which the effect shaders multiply the particles' colours.
    void SetColorPower(float power);

    /// Sets the callback that runs each time a system that was loaded from a JSON file leaves the scene.
    /// Such a system drops its live particles first.
    void setCbOnExit(ExitCallback callback) { exitCallback_ = std::move(callback); }

    void addParticles(int count) override;
    /// Also lets a system that bursts do so again.
    void resetSystem() override;
    void update(float dt) override;

    /// Return a new system that simulates its particles but draws nothing. It is owned by the release pool,
    /// and null if the description cannot be applied.
    static PyrelParticleSystem* createWithJsonFile(const std::string& file);
    static PyrelParticleSystem* createWithJsonString(const std::string& text);
    /// These would return the engine's own system. PyrelParticleSystemQuad has all of its creators.
    static void create() = delete;
    static void createWithTotalParticles() = delete;

protected:
    ~PyrelParticleSystem() override;

    /// Returns the texture of the description's main picture, or null if it names none or a sprite frame.
    engine::Texture* loadMainImage() const;
    /// Returns the number of sprite frames that the particles choose from.
    virtual int getSpriteFrameCount() const { return 0; }
    const TextureSheetAnimationModule* getSheetModule() const;

    void allocateParticles(int count) override;
    void copyParticle(int from, int to) override;
    void notifyExit() override;

    PyrelParticleDataExpansion expansion_;
    // The name of an image file or of a sprite frame.
    std::string mainTextureName_;
    std::string alphaTextureName_;
    int shaderType_ = 0;
    float colorPower_ = 1;

private:
    class Keys;

    /// How a width or height develops. An end of sameAsStart means the start value, give or take the
    /// end's variance.
    struct SizeRange {
        float start = 0;
        float startVar = 0;
        float end = 0;
        float endVar = 0;

        /// Return the size of a new particle, and how much it is going to change. No size falls below 0.
        float pickStartSize(engine::Variation& variation) const;
        float pickSizeChange(float startSize, engine::Variation& variation) const;
    };

    /// The width is what the engine's emitter knows as the size.
    SizeRange getWidth() const { return {startSize_, startSizeVar_, endSize_, endSizeVar_}; }

    // Steps of initWithJsonData().
    void readLooks(const Keys& keys);
    void readEmission(const Keys& keys);
    void readGravityMode(const Keys& keys);
    void readRadiusMode(const Keys& keys);
    void readModules(const Keys& keys);

    // Steps of addParticles().
    void completeParticle(int slot, engine::Variation& variation);
    void spreadAlongPath(int first);

    // Steps of update().
    void emit(float dt);
    void boostSpeeds(float dt);
    void drift(float dt);
    void turnAlongCircle();
    void followCurves();
    void chooseFrames();

    /// Returns the whole percent of its life that a particle has lived.
    int percentOf(int slot) const { return static_cast<int>(expansion_.lifePercent[slot]); }

    std::string file_;
    ExitCallback exitCallback_;
    std::map<ParticleSystemModuleFlag, std::unique_ptr<ParticleSystemModule>> modules_;

    // The fraction of the capacity that is emitted in a single burst, or 0 for a steady emission.
    float explosiveness_ = 0;
    bool hasBurst_ = false;
    // Where a system with free particles last emitted, in world space.
    std::optional<engine::Vec2> lastEmissionPosition_;

    SizeRange height_;
    // If set, the height is the width times this, and ignores its own curve.
    std::optional<float> aspectRatio_ = 1;
    ParticleCurve widthLaw_ = ParticleCurve::even();
    ParticleCurve heightLaw_;
    ParticleCurve spinLaw_ = ParticleCurve::even();
    ParticleCurve alphaLaw_ = ParticleCurve::even();
    // Sprite frames per second, or -1 to spread the frames over a particle's life.
    float frameRate_ = -1;

    float depthVar_ = 0;
    float maxDepthSpeedFactor_ = 0;
    // Extra speeds in points per second.
    ParticleCurve speedXLaw_;
    ParticleCurve speedYLaw_;
    ParticleCurve speedZLaw_;
    float speedBoost_ = 0;
    // How much a particle's speed boost falls in a second.
    float speedBoostDamping_ = 0;

    // The wind's acceleration is `maxWind_` times the sample of `windLaw_` at `windIndex_`, which goes round.
    engine::Vec2 maxWind_;
    ParticleCurve windLaw_;
    float windIndex_ = 0;
    float windIndexSpeed_ = 0;
};
