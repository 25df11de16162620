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
#include "engine_ext/oparticle/modules/CollisionModule.h"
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

// Defines the getter and the setter of a setting that is stored in FIELD.
#define OPX_SETTING(TYPE, GETTER, SETTER, FIELD) \
    const auto& GETTER() const {                 \
        return FIELD;                            \
    }                                            \
    void SETTER(TYPE value) {                    \
        set(FIELD, value);                       \
    }

// Defines the same for one of the properties that a sub-emitter's particles can inherit.
#define OPX_INHERITED(GETTER, SETTER, PROPERTY)                              \
    bool GETTER() const {                                                    \
        return _subEmitterModule.Inherits(SubEmitterModule::PROPERTY);       \
    }                                                                        \
    void SETTER(bool inherits) {                                             \
        _subEmitterModule.SetInherits(SubEmitterModule::PROPERTY, inherits); \
    }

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
    /// Removes all particles. A stopped system stops playing at once.
    void Clear();
    /// Plays for as long as there are particles, but starts no new ones.
    void KeepUpdating();

    // The same for this system and those below it, as far as they are connected by particle systems alone.

    void ClearTree();
    /// Removes all particles and plays, even if a system is not set to play on awake.
    void ClearAndPlayTree();
    /// Freezes the particles. They are still drawn.
    void PauseTree();
    void ResumeTree();

    // The same for the whole group that this system belongs to: its topmost system and all below that.

    void ClearGroup() { GetGroupRoot()->ClearTree(); }
    void ClearAndPlayGroup() { GetGroupRoot()->ClearAndPlayTree(); }
    void PauseGroup() { GetGroupRoot()->PauseTree(); }
    void ResumeGroup() { GetGroupRoot()->ResumeTree(); }
    /// Controls the group: 1 clears and plays it, 2 clears, 3 pauses and 4 resumes it.
    void triggerLumoraTimelineEvent(int event) override;
    bool getLumoraTimelineEvent() override { return true; }

    // ---- Other operations

    bool IsPlaying() const { return _state.playing; }
    /// Starts no more particles. The system stops playing when the last one has died.
    void Stop() { _state.stopEmitting = true; }
    /// Removes all particles, and stops time for the system until the next Play(). From then on it computes
    /// the particles from their ages alone. Such particles do not feel speed limits and feed no sub-emitters.
    void Cull();
    /// These control the systems below this one too. The first leaves out systems that are not visible, and
    /// all below them.
    void AwakeFromLoadTree();
    void PlayTree();
    void StopTree();
    void StopAndClearTree();
    /// These control the whole group.
    void AwakeFromLoadGroup() { GetGroupRoot()->AwakeFromLoadTree(); }
    void PlayGroup() { GetGroupRoot()->PlayTree(); }
    void StopGroup() { GetGroupRoot()->StopTree(); }
    void StopAndClearGroup() { GetGroupRoot()->StopAndClearTree(); }
    /// Returns true if the particles can be computed from their ages alone, which those of a sub-emitter
    /// cannot.
    static bool CheckSupportsProcedural(const OParticleSystem& system) { return !system.isSubEmitter(); }
    /// Computes the `bounds` of the state, and returns them. They are an estimate from the settings, unless
    /// the system is a sub-emitter.
    const AABB& UpdateBounds();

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
    /// Stores the columns and rows of the texture animation's tiles. They are 1 while it is off.
    void GetNumTiles(int& tilesX, int& tilesY) const;
    /// Computes colour, size and picture of the particles as they are drawn.
    void UpdateModulesNonIncremental(ParticleSystemParticlesTempData& tempData);

    const ParticleSystemReadOnlyState& GetReadOnlyState() const { return _readOnlyState; }
    const ParticleSystemState& GetState() const { return _state; }

    // ---- Settings

    /// Shows a sprite frame, or nothing if it is null.
    void setDisplayFrame(engine::SpriteFrame* frame);
    /// Shows a whole texture, or nothing if it is null.
    void setTexture(engine::Texture* texture);
    /// Shows a part of a texture, or nothing if it is null. The parameters mean the same as in SpriteFrame.
    void setTextureWithRect(engine::Texture* texture, const engine::Rect& rect, bool rotated,
                            engine::Vec2 offset, const engine::Size& untrimmedSize);
    engine::Texture* getTexture() const { return _texture.get(); }
    /// Sets how the particles are blended. If the texture does not have premultiplied alpha, blending that
    /// needs it is replaced.
    void setBlendFunc(engine::BlendFunc blend);
    engine::BlendFunc getBlendFunc() const { return _blendFunc; }

    // ---- Settings that scene files store, by the setters' names without the "set". The fields explain them.

    OPX_SETTING(float, getLengthInSec, setLengthInSec, _readOnlyState.lengthInSec)
    OPX_SETTING(float, getStartDelay, setStartDelay, _readOnlyState.startDelay)
    OPX_SETTING(float, getSpeed, setSpeed, _readOnlyState.speed)
    OPX_SETTING(uint32_t, getRandomSeed, setRandomSeed, _readOnlyState.randomSeed)
    OPX_SETTING(bool, getLooping, setLooping, _readOnlyState.looping)
    OPX_SETTING(bool, getPrewarm, setPrewarm, _readOnlyState.prewarm)
    OPX_SETTING(int, getScalingMode, setScalingMode, _readOnlyState.scalingMode)
    OPX_SETTING(bool, getPlayOnAwake, setPlayOnAwake, _readOnlyState.playOnAwake)
    OPX_SETTING(bool, getUseLocalSpace, setUseLocalSpace, _readOnlyState.moveWithTransform)

    OPX_SETTING(const MinMaxCurveData&, getInitialModuleLifetime, setInitialModuleLifetime,
                _initialModule.startLifetime)
    OPX_SETTING(const MinMaxCurveData&, getInitialModuleSpeed, setInitialModuleSpeed,
                _initialModule.startSpeed)
    OPX_SETTING(const MinMaxCurveData&, getInitialModuleSize, setInitialModuleSize, _initialModule.startSize)
    OPX_SETTING(const MinMaxCurveData&, getInitialModuleRotation, setInitialModuleRotation,
                _initialModule.startRotation)
    OPX_SETTING(const MinMaxGradientData&, getInitialModuleColor, setInitialModuleColor,
                _initialModule.startColor)
    OPX_SETTING(float, getInitialModuleGravityModifier, setInitialModuleGravityModifier,
                _initialModule.gravityModifier)
    OPX_SETTING(float, getInitialModuleInheritVelocity, setInitialModuleInheritVelocity,
                _initialModule.inheritVelocity)
    int getInitialModuleMaxNumParticles() const { return _initialModule.maxNumParticles; }
    void setInitialModuleMaxNumParticles(int count);

    OPX_SETTING(bool, getEmissionModuleEnabled, setEmissionModuleEnabled, _emissionModule.enabled)
    OPX_SETTING(int, getEmissionModuleType, setEmissionModuleType, _emissionModule.m_Type)
    OPX_SETTING(const MinMaxCurveData&, getEmissionModuleRate, setEmissionModuleRate, _emissionModule.rate)
    /// Takes over the first four bursts.
    void setEmissionModuleBurstData(const EmissionData& data);

    OPX_SETTING(bool, getShapeModuleEnabled, setShapeModuleEnabled, _shapeModule.enabled)
    OPX_SETTING(int, getShapeModuleType, setShapeModuleType, _shapeModule.type)
    OPX_SETTING(float, getShapeModuleRadius, setShapeModuleRadius, _shapeModule.radius)
    OPX_SETTING(float, getShapeModuleRadiusThickness, setShapeModuleRadiusThickness,
                _shapeModule.radiusThickness)
    OPX_SETTING(bool, getShapeModuleBurstSpread, setShapeModuleBurstSpread, _shapeModule.burstSpread)
    OPX_SETTING(float, getShapeModuleSpreadSpaceThickness, setShapeModuleSpreadSpaceThickness,
                _shapeModule.spreadSpaceThickness)
    OPX_SETTING(float, getShapeModuleAngle, setShapeModuleAngle, _shapeModule.angle)
    OPX_SETTING(float, getShapeModuleLength, setShapeModuleLength, _shapeModule.length)
    OPX_SETTING(float, getShapeModuleArc, setShapeModuleArc, _shapeModule.arc)
    OPX_SETTING(float, getShapeModuleBoxX, setShapeModuleBoxX, _shapeModule.boxX)
    OPX_SETTING(float, getShapeModuleBoxY, setShapeModuleBoxY, _shapeModule.boxY)
    OPX_SETTING(float, getShapeModuleBoxZ, setShapeModuleBoxZ, _shapeModule.boxZ)
    OPX_SETTING(bool, getShapeModuleRandomDirection, setShapeModuleRandomDirection,
                _shapeModule.randomDirection)

    OPX_SETTING(bool, getVelocityModuleEnabled, setVelocityModuleEnabled, _velocityModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getVelocityModuleXCurve, setVelocityModuleXCurve, _velocityModule.x)
    OPX_SETTING(const MinMaxCurveData&, getVelocityModuleYCurve, setVelocityModuleYCurve, _velocityModule.y)
    OPX_SETTING(const MinMaxCurveData&, getVelocityModuleZCurve, setVelocityModuleZCurve, _velocityModule.z)
    OPX_SETTING(bool, getVelocityModuleInWorldSpace, setVelocityModuleInWorldSpace,
                _velocityModule.inWorldSpace)

    OPX_SETTING(bool, getClampVelocityModuleEnabled, setClampVelocityModuleEnabled,
                _clampVelocityModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getClampVelocityModuleXCurve, setClampVelocityModuleXCurve,
                _clampVelocityModule.x)
    OPX_SETTING(const MinMaxCurveData&, getClampVelocityModuleYCurve, setClampVelocityModuleYCurve,
                _clampVelocityModule.y)
    OPX_SETTING(const MinMaxCurveData&, getClampVelocityModuleZCurve, setClampVelocityModuleZCurve,
                _clampVelocityModule.z)
    OPX_SETTING(const MinMaxCurveData&, getClampVelocityModuleMagnitude, setClampVelocityModuleMagnitude,
                _clampVelocityModule.magnitude)
    OPX_SETTING(const MinMaxCurveData&, getClampVelocityModuleDrag, setClampVelocityModuleDrag,
                _clampVelocityModule.drag)
    OPX_SETTING(bool, getClampVelocityModuleInWorldSpace, setClampVelocityModuleInWorldSpace,
                _clampVelocityModule.inWorldSpace)
    OPX_SETTING(bool, getClampVelocityModuleSeparateAxis, setClampVelocityModuleSeparateAxis,
                _clampVelocityModule.separateAxis)
    OPX_SETTING(bool, getClampVelocityModuleMultiplyDragByParticleSize,
                setClampVelocityModuleMultiplyDragByParticleSize,
                _clampVelocityModule.multiplyDragByParticleSize)
    OPX_SETTING(bool, getClampVelocityModuleMultiplyDragByParticleVelocity,
                setClampVelocityModuleMultiplyDragByParticleVelocity,
                _clampVelocityModule.multiplyDragByParticleVelocity)
    OPX_SETTING(float, getClampVelocityModuleDampen, setClampVelocityModuleDampen,
                _clampVelocityModule.dampen)

    OPX_SETTING(bool, getForceModuleEnabled, setForceModuleEnabled, _forceModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getForceModuleXCurve, setForceModuleXCurve, _forceModule.x)
    OPX_SETTING(const MinMaxCurveData&, getForceModuleYCurve, setForceModuleYCurve, _forceModule.y)
    OPX_SETTING(const MinMaxCurveData&, getForceModuleZCurve, setForceModuleZCurve, _forceModule.z)
    OPX_SETTING(bool, getForceModuleInWorldSpace, setForceModuleInWorldSpace, _forceModule.inWorldSpace)
    OPX_SETTING(bool, getForceModuleRandomizePerFrame, setForceModuleRandomizePerFrame,
                _forceModule.randomizePerFrame)

    OPX_SETTING(bool, getColorModuleEnabled, setColorModuleEnabled, _colorModule.enabled)
    OPX_SETTING(const MinMaxGradientData&, getColorModuleGradient, setColorModuleGradient,
                _colorModule.gradient)
    OPX_SETTING(bool, getColorBySpeedModuleEnabled, setColorBySpeedModuleEnabled, _colorBySpeedModule.enabled)
    OPX_SETTING(const MinMaxGradientData&, getColorBySpeedModuleGradient, setColorBySpeedModuleGradient,
                _colorBySpeedModule.gradient)
    OPX_SETTING(engine::Vec2, getColorBySpeedModuleRange, setColorBySpeedModuleRange,
                _colorBySpeedModule.range)

    OPX_SETTING(bool, getSizeModuleEnabled, setSizeModuleEnabled, _sizeModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getSizeModuleCurve, setSizeModuleCurve, _sizeModule.curve)
    OPX_SETTING(bool, getSizeBySpeedModuleEnabled, setSizeBySpeedModuleEnabled, _sizeBySpeedModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getSizeBySpeedModuleCurve, setSizeBySpeedModuleCurve,
                _sizeBySpeedModule.curve)
    OPX_SETTING(engine::Vec2, getSizeBySpeedModuleRange, setSizeBySpeedModuleRange, _sizeBySpeedModule.range)

    OPX_SETTING(bool, getRotationModuleEnabled, setRotationModuleEnabled, _rotationModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getRotationModuleRate, setRotationModuleRate, _rotationModule.curve)
    OPX_SETTING(bool, getRotationBySpeedModuleEnabled, setRotationBySpeedModuleEnabled,
                _rotationBySpeedModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getRotationBySpeedModuleCurve, setRotationBySpeedModuleCurve,
                _rotationBySpeedModule.curve)
    OPX_SETTING(engine::Vec2, getRotationBySpeedModuleRange, setRotationBySpeedModuleRange,
                _rotationBySpeedModule.range)

    OPX_SETTING(bool, getExternalForcesModuleEnabled, setExternalForcesModuleEnabled,
                _externalForcesModule.enabled)
    OPX_SETTING(float, getExternalForcesModuleMultiplier, setExternalForcesModuleMultiplier,
                _externalForcesModule.multiplier)

    OPX_SETTING(bool, getSubEmitterModuleEnabled, setSubEmitterModuleEnabled, _subEmitterModule.enabled)
    OPX_SETTING(int, getSubEmitterModuleSubEmitterType, setSubEmitterModuleSubEmitterType,
                _subEmitterModule.subEmitterType)
    OPX_INHERITED(getSubEmitterModuleInheritColor, setSubEmitterModuleInheritColor, inheritColor)
    OPX_INHERITED(getSubEmitterModuleInheritSize, setSubEmitterModuleInheritSize, inheritSize)
    OPX_INHERITED(getSubEmitterModuleInheritRotation, setSubEmitterModuleInheritRotation, inheritRotation)
    OPX_INHERITED(getSubEmitterModuleInheritLifetime, setSubEmitterModuleInheritLifetime, inheritLifetime)
    OPX_INHERITED(getSubEmitterModuleInheritDuration, setSubEmitterModuleInheritDuration, inheritDuration)

    OPX_SETTING(bool, getUVModuleEnabled, setUVModuleEnabled, _uvModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, getUVModuleCurve, setUVModuleCurve, _uvModule.frameOverTime)
    OPX_SETTING(int, getUVModuleTilesX, setUVModuleTilesX, _uvModule.tilesX)
    OPX_SETTING(int, getUVModuleTilesY, setUVModuleTilesY, _uvModule.tilesY)
    OPX_SETTING(int, getUVModuleAnimationType, setUVModuleAnimationType, _uvModule.animationType)
    OPX_SETTING(int, getUVModuleRowIndex, setUVModuleRowIndex, _uvModule.rowIndex)
    OPX_SETTING(float, getUVModuleCycles, setUVModuleCycles, _uvModule.cycles)
    OPX_SETTING(bool, getUVModuleRandomRow, setUVModuleRandomRow, _uvModule.randomRow)
    OPX_SETTING(int, getUVModuleMode, setUVModuleMode, _uvModule.mode)
    const std::string& getUVModuleFrameNamePrefix() const { return _uvModule.frameNamePrefix; }
    void setUVModuleFrameNamePrefix(const std::string& prefix) {
        changeFrames(_uvModule.frameNamePrefix, prefix);
    }
    int getUVModuleFrameStartIndex() const { return _uvModule.frameStartIndex; }
    void setUVModuleFrameStartIndex(int index) { changeFrames(_uvModule.frameStartIndex, index); }
    int getUVModuleFrameEndIndex() const { return _uvModule.frameEndIndex; }
    void setUVModuleFrameEndIndex(int index) { changeFrames(_uvModule.frameEndIndex, index); }
    /// These have no effect, and return 0: the indices determine the number of frames.
    int getUVModuleFrameCount() const { return 0; }
    void setUVModuleFrameCount(int /*count*/) {}

    OPX_SETTING(bool, getRendererOrthographic, setRendererOrthographic, _renderer.data.m_Orthographic)
    OPX_SETTING(float, getRendererScale, setRendererScale, _readOnlyState.renderScale)
    OPX_SETTING(int, getRendererRenderMode, setRendererRenderMode, _renderer.data.m_RenderMode)
    OPX_SETTING(int, getRendererSortMode, setRendererSortMode, _renderer.data.m_SortMode)
    OPX_SETTING(float, getRendererMaxParticleSize, setRendererMaxParticleSize,
                _renderer.data.m_MaxParticleSize)
    OPX_SETTING(float, getRendererCameraVelocityScale, setRendererCameraVelocityScale,
                _renderer.data.m_CameraVelocityScale)
    OPX_SETTING(float, getRendererVelocityScale, setRendererVelocityScale, _renderer.data.m_VelocityScale)
    OPX_SETTING(float, getRendererLengthScale, setRendererLengthScale, _renderer.data.m_LengthScale)
    OPX_SETTING(float, getRendererSortingFudge, setRendererSortingFudge, _renderer.data.m_SortingFudge)
    OPX_SETTING(float, getRendererNormalDirection, setRendererNormalDirection,
                _renderer.data.m_NormalDirection)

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

    template <typename Value>
    static void set(Value& setting, const Value& value) {
        setting = value;
    }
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
    /// Returns the topmost system above this one, as far as they are connected by particle systems alone. It
    /// may be this one.
    OParticleSystem* GetGroupRoot();
    void AddToManager();
    void RemoveFromManager();

    // Simulation

    void followNode();
    void SetupSubEmitters();
    void AddStagingBuffer();
    /// Lets the accumulated time pass in steps of this length, as far as it suffices.
    void Update1Incremental(float step);
    void simulateStep(float step, int stepsLeft);
    /// Creates all particles of a culled system anew, at their present ages.
    void UpdateProcedural();
    void UpdateModulesPreSimulationIncremental(ParticleSystemParticles& particles, size_t from, size_t to,
                                               float dt);
    void SimulateParticles(float dt);

    // Emission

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
    CollisionModule _collisionModule;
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
    /// The sprite sheet of the display frame, or "".
    std::string _sheet;
    engine::BlendFunc _blendFunc;
    /// Whether the colours have to be multiplied by the opacity.
    bool _opacityModifyRGB = false;
    /// Shape and texture coordinates of the quads.
    OPX_PARTICLEQUAD_VERTEX_INFO _vertexInfo;
    /// Whether the quads have the shape in `_vertexInfo`. Otherwise they are square.
    bool _framePartial = false;
};

#undef OPX_SETTING
#undef OPX_INHERITED

}  // namespace OPX
