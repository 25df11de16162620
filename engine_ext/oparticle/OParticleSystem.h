#pragma once

#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/render/RenderCommand.h"
#include "engine/scene/Node.h"
#include "engine_ext/oparticle/ParticleQuadVertexInfo.h"
#include "engine_ext/oparticle/ParticleSystemParticles.h"
#include "engine_ext/oparticle/ParticleSystemReadOnlyState.h"
#include "engine_ext/oparticle/ParticleSystemState.h"
#include "engine_ext/oparticle/StoredData.h"

namespace engine {
class Material;
class SpriteFrame;
class Texture;
}  // namespace engine

namespace OPX {

/// A particle system built from modules, as scene files configure it. While it is in the scene, the
/// ParticleSystemManager advances it once per frame.
///
/// A child system whose sub-emitter module is enabled does not play by itself. Its parent's particles start
/// its particles instead, when they are born or when they die.
class OParticleSystem : public engine::Node {
public:
    static OParticleSystem* create();
    bool init() override;
    void onEnter() override;
    void onExit() override;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

    // ---- Playing

    /// Prepares the system with its current settings, and plays it if it is set to play on awake. Entering
    /// the scene does this.
    void AwakeFromLoad();
    /// Starts the cycle anew; living particles stay. Does nothing for a sub-emitter.
    void Play();
    /// Starts no more particles. The system stops playing when the last one has died.
    void Stop();
    /// Removes all particles.
    void Clear();
    bool IsPlaying() const { return _state.playing; }
    /// Keeps a stopped system going for as long as it has particles.
    void KeepUpdating();
    /// Removes all particles and stops. The next Play() is procedural: it computes all particles from the
    /// start in every frame, instead of advancing them.
    void Cull();

    // The same for this system and its descendants, as far as they are connected by particle systems alone.

    void AwakeFromLoadTree();
    void PlayTree();
    void StopTree();
    void ClearTree();
    void StopAndClearTree();
    /// Removes all particles and plays, also systems that are not set to play on awake.
    void ClearAndPlayTree();
    /// Freezes the particles. They are still drawn.
    void PauseTree();
    void ResumeTree();
    /// Returns the topmost ancestor that is connected to this system by particle systems alone, or this
    /// system.
    OParticleSystem* GetGroupRoot();

    /// Controls the whole group of systems that this one belongs to: 1 clears and plays it, 2 clears, 3
    /// pauses and 4 resumes it.
    void triggerLumoraTimelineEvent(int event) override;
    bool getLumoraTimelineEvent() override { return true; }

    // ---- Steps of a frame. The manager calls them for all systems, one step after the other.

    void Update0(float dt);
    void Update1(float dt);
    void Update2();

    // ---- For the renderer

    /// Finishes the frame's simulation, if that has not happened yet.
    static void SyncJobs();
    ParticleSystemParticles& GetParticles() { return _particles; }
    size_t GetParticleCount() const { return _particles.array_size(); }
    /// Returns the columns and rows of the texture animation's sheet, at least 1 each.
    void GetNumTiles(int& tilesX, int& tilesY) const;
    /// Computes colour, size and picture of the particles [from, to) as they are drawn. `tempData` must have
    /// room for them.
    void UpdateModulesNonIncremental(ParticleSystemParticlesTempData& tempData, size_t from, size_t to);

    const ParticleSystemReadOnlyState& GetReadOnlyState() const { return _readOnlyState; }
    const ParticleSystemState& GetState() const { return _state; }

    // ---- Settings

    void setDisplayFrame(engine::SpriteFrame* /*frame*/) {}
    void setTexture(engine::Texture* /*texture*/) {}
    void setBlendFunc(engine::BlendFunc /*blend*/) {}

    void setLengthInSec(float) {}
    void setStartDelay(float) {}
    void setSpeed(float) {}
    void setRandomSeed(uint32_t) {}
    void setLooping(bool) {}
    void setPrewarm(bool) {}
    void setScalingMode(int) {}
    void setPlayOnAwake(bool) {}
    void setUseLocalSpace(bool) {}

    void setInitialModuleLifetime(const MinMaxCurveData&) {}
    void setInitialModuleSpeed(const MinMaxCurveData&) {}
    void setInitialModuleSize(const MinMaxCurveData&) {}
    void setInitialModuleRotation(const MinMaxCurveData&) {}
    void setInitialModuleColor(const MinMaxGradientData&) {}
    void setInitialModuleGravityModifier(float) {}
    void setInitialModuleInheritVelocity(float) {}
    void setInitialModuleMaxNumParticles(int) {}

    void setEmissionModuleEnabled(bool) {}
    void setEmissionModuleType(int) {}
    void setEmissionModuleRate(const MinMaxCurveData&) {}
    void setEmissionModuleBurstData(const EmissionData&) {}

    void setShapeModuleEnabled(bool) {}
    void setShapeModuleType(int) {}
    void setShapeModuleRadius(float) {}
    void setShapeModuleRadiusThickness(float) {}
    void setShapeModuleBurstSpread(bool) {}
    void setShapeModuleSpreadSpaceThickness(float) {}
    void setShapeModuleAngle(float) {}
    void setShapeModuleLength(float) {}
    void setShapeModuleArc(float) {}
    void setShapeModuleBoxX(float) {}
    void setShapeModuleBoxY(float) {}
    void setShapeModuleBoxZ(float) {}
    void setShapeModuleRandomDirection(bool) {}

    void setVelocityModuleEnabled(bool) {}
    void setVelocityModuleXCurve(const MinMaxCurveData&) {}
    void setVelocityModuleYCurve(const MinMaxCurveData&) {}
    void setVelocityModuleZCurve(const MinMaxCurveData&) {}
    void setVelocityModuleInWorldSpace(bool) {}

    void setClampVelocityModuleEnabled(bool) {}
    void setClampVelocityModuleXCurve(const MinMaxCurveData&) {}
    void setClampVelocityModuleYCurve(const MinMaxCurveData&) {}
    void setClampVelocityModuleZCurve(const MinMaxCurveData&) {}
    void setClampVelocityModuleMagnitude(const MinMaxCurveData&) {}
    void setClampVelocityModuleDrag(const MinMaxCurveData&) {}
    void setClampVelocityModuleInWorldSpace(bool) {}
    void setClampVelocityModuleSeparateAxis(bool) {}
    void setClampVelocityModuleMultiplyDragByParticleSize(bool) {}
    void setClampVelocityModuleMultiplyDragByParticleVelocity(bool) {}
    void setClampVelocityModuleDampen(float) {}

    void setForceModuleEnabled(bool) {}
    void setForceModuleXCurve(const MinMaxCurveData&) {}
    void setForceModuleYCurve(const MinMaxCurveData&) {}
    void setForceModuleZCurve(const MinMaxCurveData&) {}
    void setForceModuleInWorldSpace(bool) {}
    void setForceModuleRandomizePerFrame(bool) {}

    void setColorModuleEnabled(bool) {}
    void setColorModuleGradient(const MinMaxGradientData&) {}
    void setColorBySpeedModuleEnabled(bool) {}
    void setColorBySpeedModuleGradient(const MinMaxGradientData&) {}
    void setColorBySpeedModuleRange(engine::Vec2) {}

    void setSizeModuleEnabled(bool) {}
    void setSizeModuleCurve(const MinMaxCurveData&) {}
    void setSizeBySpeedModuleEnabled(bool) {}
    void setSizeBySpeedModuleCurve(const MinMaxCurveData&) {}
    void setSizeBySpeedModuleRange(engine::Vec2) {}

    void setRotationModuleEnabled(bool) {}
    void setRotationModuleRate(const MinMaxCurveData&) {}
    void setRotationBySpeedModuleEnabled(bool) {}
    void setRotationBySpeedModuleCurve(const MinMaxCurveData&) {}
    void setRotationBySpeedModuleRange(engine::Vec2) {}

    void setExternalForcesModuleEnabled(bool) {}
    void setExternalForcesModuleMultiplier(float) {}

    void setSubEmitterModuleEnabled(bool) {}
    void setSubEmitterModuleSubEmitterType(int) {}
    void setSubEmitterModuleInheritColor(bool) {}
    void setSubEmitterModuleInheritSize(bool) {}
    void setSubEmitterModuleInheritRotation(bool) {}
    void setSubEmitterModuleInheritLifetime(bool) {}
    void setSubEmitterModuleInheritDuration(bool) {}

    void setUVModuleEnabled(bool) {}
    void setUVModuleCurve(const MinMaxCurveData&) {}
    void setUVModuleTilesX(int) {}
    void setUVModuleTilesY(int) {}
    void setUVModuleAnimationType(int) {}
    void setUVModuleRowIndex(int) {}
    void setUVModuleCycles(float) {}
    void setUVModuleRandomRow(bool) {}
    void setUVModuleMode(int) {}
    void setUVModuleFrameNamePrefix(const std::string&) {}
    void setUVModuleFrameStartIndex(int) {}
    void setUVModuleFrameEndIndex(int) {}
    void setUVModuleFrameCount(int) {}

    void setRendererOrthographic(bool) {}
    void setRendererScale(float) {}
    void setRendererRenderMode(int) {}
    void setRendererSortMode(int) {}
    void setRendererMaxParticleSize(float) {}
    void setRendererCameraVelocityScale(float) {}
    void setRendererVelocityScale(float) {}
    void setRendererLengthScale(float) {}
    void setRendererSortingFudge(float) {}
    void setRendererNormalDirection(float) {}

    void setUseMaterialFile(bool) {}
    void setMaterialFile(const std::string&) {}

protected:
    ~OParticleSystem() override;

private:
    // Reads the settings that shape the quads.
    friend class ParticleSystemRenderer;

    ParticleSystemParticles _particles;
    /// Particles that a parent system has started in the current frame. They join the others at its end.
    ParticleSystemParticles _stagingParticles;
    ParticleSystemReadOnlyState _readOnlyState;
    ParticleSystemState _state;

    // Drawing

    engine::CustomCommand _customCommand;
    engine::QuadCommand _quadCommand;
    std::vector<engine::Quad> _quads;
    /// Whether to draw through `_material` instead of the quad command.
    bool _useMaterial = false;
    std::string _materialFile;
    engine::RefPtr<engine::Material> _material;
    engine::RefPtr<engine::Texture> _texture;
    engine::BlendFunc _blendFunc;
    /// Whether the colours have to be multiplied by the opacity.
    bool _opacityModifyRGB = false;
    /// Shape and texture coordinates of the quads.
    OPX_PARTICLEQUAD_VERTEX_INFO _vertexInfo;
    /// Whether the quads have the shape in `_vertexInfo`. Otherwise they are square.
    bool _framePartial = false;
};

}  // namespace OPX
