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
#include "engine_ext/oparticle/modules/ClampVelocityModule.h"
#include "engine_ext/oparticle/modules/ColorBySpeedModule.h"
#include "engine_ext/oparticle/modules/ColorModule.h"
#include "engine_ext/oparticle/modules/EmissionModule.h"
#include "engine_ext/oparticle/modules/ExternalForcesModule.h"
#include "engine_ext/oparticle/modules/ForceModule.h"
#include "engine_ext/oparticle/modules/InitialModule.h"
#include "engine_ext/oparticle/modules/RotationBySpeedModule.h"
#include "engine_ext/oparticle/modules/RotationModule.h"
#include "engine_ext/oparticle/modules/ShapeModule.h"
#include "engine_ext/oparticle/modules/SizeBySpeedModule.h"
#include "engine_ext/oparticle/modules/SizeModule.h"
#include "engine_ext/oparticle/modules/SubEmitterModule.h"
#include "engine_ext/oparticle/modules/UVModule.h"
#include "engine_ext/oparticle/modules/VelocityModule.h"
#include "engine_ext/oparticle/render/ParticleSystemRenderer.h"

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
    void onEnter() override;
    void onExit() override;
    void draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) override;

    // ---- Playing

    /// Prepares the system with its current settings, and plays it if it is set to play on awake. Entering
    /// the scene does this.
    void AwakeFromLoad();
    /// Starts the cycle anew. Living particles stay. Does nothing for a sub-emitter.
    void Play();
    /// Starts no more particles. The system stops playing when the last one has died.
    void Stop() { _state.stopEmitting = true; }
    /// Removes all particles. A stopped system stops playing at once.
    void Clear();
    bool IsPlaying() const { return _state.playing; }
    /// Plays for as long as there are particles, but starts no new ones.
    void KeepUpdating();
    /// Removes all particles, and stops time for the system until the next Play(). From then on it computes
    /// the particles from their ages alone. Such particles do not feel speed limits and feed no sub-emitters.
    void Cull();

    // The same for this system and those below it, as far as they are connected by particle systems alone.

    /// Leaves out systems that are not visible, and all below them.
    void AwakeFromLoadTree();
    void PlayTree();
    void StopTree();
    void ClearTree();
    void StopAndClearTree();
    /// Removes all particles and plays, even if a system is not set to play on awake.
    void ClearAndPlayTree();
    /// Freezes the particles. They are still drawn.
    void PauseTree();
    void ResumeTree();
    /// Returns the topmost system above this one, as far as they are connected by particle systems alone. It
    /// may be this one.
    OParticleSystem* GetGroupRoot();

    /// Controls the whole group that this system belongs to: 1 clears and plays it, 2 clears, 3 pauses and 4
    /// resumes it.
    void triggerLumoraTimelineEvent(int event) override;
    bool getLumoraTimelineEvent() override { return true; }

    /// Returns a box around the particles, in their own space. It is an estimate from the settings, unless
    /// the system is a sub-emitter.
    AABB GetBounds() const;

    // ---- The steps of a frame. The manager runs each of them for all systems before the next.

    /// Follows the node, and looks for sub-emitters.
    void Update0(float dt);
    /// Lets time pass.
    void Update1(float dt);
    /// Adds the particles that a parent system has started.
    void Update2();
    /// Returns true if the system has nothing left to do. It has stopped playing then.
    bool Retire();

    // ---- For the renderer

    /// Finishes the frame's simulation, if that has not happened yet.
    static void SyncJobs();
    ParticleSystemParticles& GetParticles() { return _particles; }
    size_t GetParticleCount() const { return _particles.array_size(); }
    /// Computes colour, size and picture of the particles as they are drawn.
    void UpdateModulesNonIncremental(ParticleSystemParticlesTempData& tempData);

    const ParticleSystemReadOnlyState& GetReadOnlyState() const { return _readOnlyState; }
    const ParticleSystemState& GetState() const { return _state; }

    // ---- Settings

    /// Shows a sprite frame, or nothing if it is null.
    void setDisplayFrame(engine::SpriteFrame* frame);
    /// Shows a whole texture, or nothing if it is null.
    void setTexture(engine::Texture* texture);
    engine::Texture* getTexture() const { return _texture.get(); }
    /// Sets how the particles are blended. If the texture does not have premultiplied alpha, blending that
    /// needs it is replaced.
    void setBlendFunc(engine::BlendFunc blend);
    engine::BlendFunc getBlendFunc() const { return _blendFunc; }

    // The names below are those of scene files. The fields that they set explain them.

    void setLengthInSec(float seconds) { _readOnlyState.lengthInSec = seconds; }
    void setStartDelay(float seconds) { _readOnlyState.startDelay = seconds; }
    void setSpeed(float speed) { _readOnlyState.speed = speed; }
    void setRandomSeed(uint32_t seed) { _readOnlyState.randomSeed = seed; }
    void setLooping(bool looping) { _readOnlyState.looping = looping; }
    void setPrewarm(bool prewarm) { _readOnlyState.prewarm = prewarm; }
    void setScalingMode(int mode) { _readOnlyState.scalingMode = mode; }
    void setPlayOnAwake(bool plays) { _readOnlyState.playOnAwake = plays; }
    void setUseLocalSpace(bool local) { _readOnlyState.moveWithTransform = local; }

    void setInitialModuleLifetime(const MinMaxCurveData& curve) { set(_initialModule.startLifetime, curve); }
    void setInitialModuleSpeed(const MinMaxCurveData& curve) { set(_initialModule.startSpeed, curve); }
    void setInitialModuleSize(const MinMaxCurveData& curve) { set(_initialModule.startSize, curve); }
    void setInitialModuleRotation(const MinMaxCurveData& curve) { set(_initialModule.startRotation, curve); }
    void setInitialModuleColor(const MinMaxGradientData& color) { set(_initialModule.startColor, color); }
    void setInitialModuleGravityModifier(float factor) { _initialModule.gravityModifier = factor; }
    void setInitialModuleInheritVelocity(float share) { _initialModule.inheritVelocity = share; }
    void setInitialModuleMaxNumParticles(int count);

    void setEmissionModuleEnabled(bool enabled) { _emissionModule.enabled = enabled; }
    void setEmissionModuleType(int type) { _emissionModule.m_Type = type; }
    void setEmissionModuleRate(const MinMaxCurveData& curve) { set(_emissionModule.rate, curve); }
    /// Takes over the first four bursts.
    void setEmissionModuleBurstData(const EmissionData& data);

    void setShapeModuleEnabled(bool enabled) { _shapeModule.enabled = enabled; }
    void setShapeModuleType(int type) { _shapeModule.type = type; }
    void setShapeModuleRadius(float radius) { _shapeModule.radius = radius; }
    void setShapeModuleRadiusThickness(float share) { _shapeModule.radiusThickness = share; }
    void setShapeModuleBurstSpread(bool spread) { _shapeModule.burstSpread = spread; }
    void setShapeModuleSpreadSpaceThickness(float share) { _shapeModule.spreadSpaceThickness = share; }
    void setShapeModuleAngle(float degrees) { _shapeModule.angle = degrees; }
    void setShapeModuleLength(float length) { _shapeModule.length = length; }
    void setShapeModuleArc(float degrees) { _shapeModule.arc = degrees; }
    void setShapeModuleBoxX(float length) { _shapeModule.boxX = length; }
    void setShapeModuleBoxY(float length) { _shapeModule.boxY = length; }
    void setShapeModuleBoxZ(float length) { _shapeModule.boxZ = length; }
    void setShapeModuleRandomDirection(bool random) { _shapeModule.randomDirection = random; }

    void setVelocityModuleEnabled(bool enabled) { _velocityModule.enabled = enabled; }
    void setVelocityModuleXCurve(const MinMaxCurveData& curve) { set(_velocityModule.x, curve); }
    void setVelocityModuleYCurve(const MinMaxCurveData& curve) { set(_velocityModule.y, curve); }
    void setVelocityModuleZCurve(const MinMaxCurveData& curve) { set(_velocityModule.z, curve); }
    void setVelocityModuleInWorldSpace(bool inWorld) { _velocityModule.inWorldSpace = inWorld; }

    void setClampVelocityModuleEnabled(bool enabled) { _clampVelocityModule.enabled = enabled; }
    void setClampVelocityModuleXCurve(const MinMaxCurveData& curve) { set(_clampVelocityModule.x, curve); }
    void setClampVelocityModuleYCurve(const MinMaxCurveData& curve) { set(_clampVelocityModule.y, curve); }
    void setClampVelocityModuleZCurve(const MinMaxCurveData& curve) { set(_clampVelocityModule.z, curve); }
    void setClampVelocityModuleMagnitude(const MinMaxCurveData& curve) {
        set(_clampVelocityModule.magnitude, curve);
    }
    void setClampVelocityModuleDrag(const MinMaxCurveData& curve) { set(_clampVelocityModule.drag, curve); }
    void setClampVelocityModuleInWorldSpace(bool inWorld) { _clampVelocityModule.inWorldSpace = inWorld; }
    void setClampVelocityModuleSeparateAxis(bool separate) { _clampVelocityModule.separateAxis = separate; }
    void setClampVelocityModuleMultiplyDragByParticleSize(bool multiply) {
        _clampVelocityModule.multiplyDragByParticleSize = multiply;
    }
    void setClampVelocityModuleMultiplyDragByParticleVelocity(bool multiply) {
        _clampVelocityModule.multiplyDragByParticleVelocity = multiply;
    }
    void setClampVelocityModuleDampen(float share) { _clampVelocityModule.dampen = share; }

    void setForceModuleEnabled(bool enabled) { _forceModule.enabled = enabled; }
    void setForceModuleXCurve(const MinMaxCurveData& curve) { set(_forceModule.x, curve); }
    void setForceModuleYCurve(const MinMaxCurveData& curve) { set(_forceModule.y, curve); }
    void setForceModuleZCurve(const MinMaxCurveData& curve) { set(_forceModule.z, curve); }
    void setForceModuleInWorldSpace(bool inWorld) { _forceModule.inWorldSpace = inWorld; }
    void setForceModuleRandomizePerFrame(bool randomize) { _forceModule.randomizePerFrame = randomize; }

    void setColorModuleEnabled(bool enabled) { _colorModule.enabled = enabled; }
    void setColorModuleGradient(const MinMaxGradientData& color) { set(_colorModule.gradient, color); }
    void setColorBySpeedModuleEnabled(bool enabled) { _colorBySpeedModule.enabled = enabled; }
    void setColorBySpeedModuleGradient(const MinMaxGradientData& color) {
        set(_colorBySpeedModule.gradient, color);
    }
    void setColorBySpeedModuleRange(engine::Vec2 speeds) { _colorBySpeedModule.range = speeds; }

    void setSizeModuleEnabled(bool enabled) { _sizeModule.enabled = enabled; }
    void setSizeModuleCurve(const MinMaxCurveData& curve) { set(_sizeModule.curve, curve); }
    void setSizeBySpeedModuleEnabled(bool enabled) { _sizeBySpeedModule.enabled = enabled; }
    void setSizeBySpeedModuleCurve(const MinMaxCurveData& curve) { set(_sizeBySpeedModule.curve, curve); }
    void setSizeBySpeedModuleRange(engine::Vec2 speeds) { _sizeBySpeedModule.range = speeds; }

    void setRotationModuleEnabled(bool enabled) { _rotationModule.enabled = enabled; }
    void setRotationModuleRate(const MinMaxCurveData& curve) { set(_rotationModule.curve, curve); }
    void setRotationBySpeedModuleEnabled(bool enabled) { _rotationBySpeedModule.enabled = enabled; }
    void setRotationBySpeedModuleCurve(const MinMaxCurveData& curve) {
        set(_rotationBySpeedModule.curve, curve);
    }
    void setRotationBySpeedModuleRange(engine::Vec2 speeds) { _rotationBySpeedModule.range = speeds; }

    void setExternalForcesModuleEnabled(bool enabled) { _externalForcesModule.enabled = enabled; }
    void setExternalForcesModuleMultiplier(float factor) { _externalForcesModule.multiplier = factor; }

    void setSubEmitterModuleEnabled(bool enabled) { _subEmitterModule.enabled = enabled; }
    void setSubEmitterModuleSubEmitterType(int type) { _subEmitterModule.subEmitterType = type; }
    void setSubEmitterModuleInheritColor(bool inherits) {
        _subEmitterModule.SetInherits(SubEmitterModule::inheritColor, inherits);
    }
    void setSubEmitterModuleInheritSize(bool inherits) {
        _subEmitterModule.SetInherits(SubEmitterModule::inheritSize, inherits);
    }
    void setSubEmitterModuleInheritRotation(bool inherits) {
        _subEmitterModule.SetInherits(SubEmitterModule::inheritRotation, inherits);
    }
    void setSubEmitterModuleInheritLifetime(bool inherits) {
        _subEmitterModule.SetInherits(SubEmitterModule::inheritLifetime, inherits);
    }
    void setSubEmitterModuleInheritDuration(bool inherits) {
        _subEmitterModule.SetInherits(SubEmitterModule::inheritDuration, inherits);
    }

    void setUVModuleEnabled(bool enabled) { _uvModule.enabled = enabled; }
    void setUVModuleCurve(const MinMaxCurveData& curve) { set(_uvModule.frameOverTime, curve); }
    void setUVModuleTilesX(int columns) { _uvModule.tilesX = columns; }
    void setUVModuleTilesY(int rows) { _uvModule.tilesY = rows; }
    void setUVModuleAnimationType(int type) { _uvModule.animationType = type; }
    void setUVModuleRowIndex(int row) { _uvModule.rowIndex = row; }
    void setUVModuleCycles(float cycles) { _uvModule.cycles = cycles; }
    void setUVModuleRandomRow(bool random) { _uvModule.randomRow = random; }
    void setUVModuleMode(int mode) { _uvModule.mode = mode; }
    void setUVModuleFrameNamePrefix(const std::string& prefix) {
        changeFrames(_uvModule.frameNamePrefix, prefix);
    }
    void setUVModuleFrameStartIndex(int index) { changeFrames(_uvModule.frameStartIndex, index); }
    void setUVModuleFrameEndIndex(int index) { changeFrames(_uvModule.frameEndIndex, index); }
    /// Has no effect: the indices determine the number of frames.
    void setUVModuleFrameCount(int /*count*/) {}

    void setRendererOrthographic(bool flat) { _renderer.data.m_Orthographic = flat; }
    void setRendererScale(float scale) { _readOnlyState.renderScale = scale; }
    void setRendererRenderMode(int mode) { _renderer.data.m_RenderMode = mode; }
    void setRendererSortMode(int mode) { _renderer.data.m_SortMode = mode; }
    void setRendererMaxParticleSize(float size) { _renderer.data.m_MaxParticleSize = size; }
    void setRendererCameraVelocityScale(float scale) { _renderer.data.m_CameraVelocityScale = scale; }
    void setRendererVelocityScale(float scale) { _renderer.data.m_VelocityScale = scale; }
    void setRendererLengthScale(float scale) { _renderer.data.m_LengthScale = scale; }
    void setRendererSortingFudge(float fudge) { _renderer.data.m_SortingFudge = fudge; }
    void setRendererNormalDirection(float direction) { _renderer.data.m_NormalDirection = direction; }

    /// Sets whether the particles are drawn by the material instead of the texture. Comes before the
    /// material.
    void setUseMaterialFile(bool useMaterial) { _useMaterial = useMaterial; }
    /// Loads the material. Nothing is drawn if the file is missing or damaged.
    void setMaterialFile(const std::string& file);

protected:
    ~OParticleSystem() override;

private:
    // Reads the settings that shape the quads.
    friend class ParticleSystemRenderer;

    static void set(MinMaxCurve& curve, const MinMaxCurveData& data) {
        TransferMinMaxCurveFromData(&curve, data);
    }
    static void set(MinMaxGradient& gradient, const MinMaxGradientData& data) {
        TransferMinMaxGradientFromData(&gradient, data);
    }
    template <typename Value>
    void changeFrames(Value& setting, const Value& value) {
        _uvModule.framesDirty |= setting != value;
        setting = value;
    }

    /// Particles that start together, within one step.
    struct Batch {
        /// How many. Those of a burst start at the end of the step, and the others are spread over it.
        EmissionModule::Amount amount;
        ParticleSystemEmissionState emissionState;
        /// Place and direction of the emitter, and its velocity, in the space of the particles.
        engine::Mat4 matrix;
        engine::Vec3 emitterVelocity;
        /// The point of the cycle, and the length of the step, in seconds.
        float t = 0;
        float dt = 0;
        /// How many steps of the same length follow in this frame.
        int stepsLeft = 0;
    };

    template <typename Action>
    void forEachInTree(Action action);
    void AddToManager();
    void RemoveFromManager();

    // Simulation

    void followNode();
    void SetupSubEmitters();
    void AddStagingBuffer();
    void simulateStep(float step, int stepsLeft);
    /// Creates all particles of a culled system anew, at their present ages.
    void UpdateProcedural();
    void UpdateModulesPreSimulationIncremental(ParticleSystemParticles& particles, size_t from, size_t to,
                                               float dt);
    void SimulateParticles(float dt);

    // Emission

    /// Takes the emitter's space to the space of the particles.
    const engine::Mat4& emitterMatrix() const;
    /// Starts the particles that are due between two points of the cycle.
    void emitFromModules(float fromT, float toT, float dt, int stepsLeft);
    void StartParticles(ParticleSystemParticles& particles, const Batch& batch);
    /// Remembers a batch of a culled system.
    void StartParticlesProcedural(const Batch& batch);
    /// Gives the particles their start speeds in the directions that they have.
    void setStartSpeeds(ParticleSystemParticles& particles, size_t from, float t);
    /// Lets the death sub-emitters emit from particle i, and moves the last of `count` particles to its
    /// place.
    void KillParticle(ParticleSystemParticles& particles, size_t i, size_t& count);
    /// Whether a parent system feeds this one.
    bool isSubEmitter() const;
    /// Lets the birth sub-emitters emit from particles that have lived through a step of `dt` seconds.
    void updateBirthSubEmitters(ParticleSystemParticles& particles, size_t from, size_t to, float dt);
    /// Lets a sub-emitter emit from particle i. The interval begins `t` seconds into a cycle of `length`.
    void RecordEmit(const ParticleSystemSubEmitterData& subEmitter,
                    ParticleSystemEmissionState& emissionState, const ParticleSystemParticles& particles,
                    size_t i, float t, float dt, float length);
    SubEmitterInheritValues inheritFrom(const ParticleSystemParticles& particles, size_t i, float t,
                                        const SubEmitterModule& heir) const;
    /// Starts particles at a particle of the parent system.
    void Emit(const SubEmitterEmitCommand& command);

    void setTextureWithRect(engine::Texture* texture, const engine::Rect& rect, bool rotated,
                            engine::Vec2 offset, const engine::Size& untrimmedSize);
    void updateBlendFunc();
    void onDraw();
    /// Makes room for the quads of that many particles.
    void allocMemory(size_t particles);

    ParticleSystemParticles _particles;
    /// Particles that a parent system has started in the current frame. They join the others at its end.
    ParticleSystemParticles _stagingParticles;
    ParticleSystemReadOnlyState _readOnlyState;
    ParticleSystemState _state;
    /// Whether the manager advances the system.
    bool _isManaged = false;

    // Modules

    InitialModule _initialModule;
    EmissionModule _emissionModule;
    ShapeModule _shapeModule;
    SubEmitterModule _subEmitterModule;
    ExternalForcesModule _externalForcesModule;
    RotationModule _rotationModule;
    RotationBySpeedModule _rotationBySpeedModule;
    VelocityModule _velocityModule;
    ForceModule _forceModule;
    ClampVelocityModule _clampVelocityModule;
    SizeModule _sizeModule;
    ColorModule _colorModule;
    UVModule _uvModule;
    SizeBySpeedModule _sizeBySpeedModule;
    ColorBySpeedModule _colorBySpeedModule;

    // Drawing

    ParticleSystemRenderer _renderer;
    engine::CustomCommand _customCommand;
    engine::QuadCommand _quadCommand;
    std::vector<engine::Quad> _quads;
    /// Whether to draw through `_material` instead of the quad command.
    bool _useMaterial = false;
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
