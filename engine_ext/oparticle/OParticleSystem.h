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
#define OPX_SETTING(TYPE, NAME, FIELD) \
    const auto& get##NAME() const {    \
        return FIELD;                  \
    }                                  \
    void set##NAME(TYPE value) {       \
        set(FIELD, value);             \
    }

// Defines the same for one of the properties that a sub-emitter's particles can inherit.
#define OPX_INHERITED(PROPERTY)                                                       \
    bool getSubEmitterModuleInherit##PROPERTY() const {                               \
        return _subEmitterModule.Inherits(SubEmitterModule::inherit##PROPERTY);       \
    }                                                                                 \
    void setSubEmitterModuleInherit##PROPERTY(bool inherits) {                        \
        _subEmitterModule.SetInherits(SubEmitterModule::inherit##PROPERTY, inherits); \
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

    // ---- Not used by the game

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

    // ---- Settings by their names in scene files. The fields in the table explain them.
    //
    // Each has a getter and a setter: getSpeed() and setSpeed() for "Speed". Not used by the game: the
    // getters.

    OPX_SETTING(float, LengthInSec, _readOnlyState.lengthInSec)
    OPX_SETTING(float, StartDelay, _readOnlyState.startDelay)
    OPX_SETTING(float, Speed, _readOnlyState.speed)
    OPX_SETTING(uint32_t, RandomSeed, _readOnlyState.randomSeed)
    OPX_SETTING(bool, Looping, _readOnlyState.looping)
    OPX_SETTING(bool, Prewarm, _readOnlyState.prewarm)
    OPX_SETTING(int, ScalingMode, _readOnlyState.scalingMode)
    OPX_SETTING(bool, PlayOnAwake, _readOnlyState.playOnAwake)
    OPX_SETTING(bool, UseLocalSpace, _readOnlyState.moveWithTransform)

    OPX_SETTING(const MinMaxCurveData&, InitialModuleLifetime, _initialModule.startLifetime)
    OPX_SETTING(const MinMaxCurveData&, InitialModuleSpeed, _initialModule.startSpeed)
    OPX_SETTING(const MinMaxCurveData&, InitialModuleSize, _initialModule.startSize)
    OPX_SETTING(const MinMaxCurveData&, InitialModuleRotation, _initialModule.startRotation)
    OPX_SETTING(const MinMaxGradientData&, InitialModuleColor, _initialModule.startColor)
    OPX_SETTING(float, InitialModuleGravityModifier, _initialModule.gravityModifier)
    OPX_SETTING(float, InitialModuleInheritVelocity, _initialModule.inheritVelocity)
    int getInitialModuleMaxNumParticles() const { return _initialModule.maxNumParticles; }
    void setInitialModuleMaxNumParticles(int count);

    OPX_SETTING(bool, EmissionModuleEnabled, _emissionModule.enabled)
    OPX_SETTING(int, EmissionModuleType, _emissionModule.m_Type)
    OPX_SETTING(const MinMaxCurveData&, EmissionModuleRate, _emissionModule.rate)
    /// Takes over the first four bursts.
    void setEmissionModuleBurstData(const EmissionData& data);

    OPX_SETTING(bool, ShapeModuleEnabled, _shapeModule.enabled)
    OPX_SETTING(int, ShapeModuleType, _shapeModule.type)
    OPX_SETTING(float, ShapeModuleRadius, _shapeModule.radius)
    OPX_SETTING(float, ShapeModuleRadiusThickness, _shapeModule.radiusThickness)
    OPX_SETTING(bool, ShapeModuleBurstSpread, _shapeModule.burstSpread)
    OPX_SETTING(float, ShapeModuleSpreadSpaceThickness, _shapeModule.spreadSpaceThickness)
    OPX_SETTING(float, ShapeModuleAngle, _shapeModule.angle)
    OPX_SETTING(float, ShapeModuleLength, _shapeModule.length)
    OPX_SETTING(float, ShapeModuleArc, _shapeModule.arc)
    OPX_SETTING(float, ShapeModuleBoxX, _shapeModule.boxX)
    OPX_SETTING(float, ShapeModuleBoxY, _shapeModule.boxY)
    OPX_SETTING(float, ShapeModuleBoxZ, _shapeModule.boxZ)
    OPX_SETTING(bool, ShapeModuleRandomDirection, _shapeModule.randomDirection)

    OPX_SETTING(bool, VelocityModuleEnabled, _velocityModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, VelocityModuleXCurve, _velocityModule.x)
    OPX_SETTING(const MinMaxCurveData&, VelocityModuleYCurve, _velocityModule.y)
    OPX_SETTING(const MinMaxCurveData&, VelocityModuleZCurve, _velocityModule.z)
    OPX_SETTING(bool, VelocityModuleInWorldSpace, _velocityModule.inWorldSpace)

    OPX_SETTING(bool, ClampVelocityModuleEnabled, _clampVelocityModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, ClampVelocityModuleXCurve, _clampVelocityModule.x)
    OPX_SETTING(const MinMaxCurveData&, ClampVelocityModuleYCurve, _clampVelocityModule.y)
    OPX_SETTING(const MinMaxCurveData&, ClampVelocityModuleZCurve, _clampVelocityModule.z)
    OPX_SETTING(const MinMaxCurveData&, ClampVelocityModuleMagnitude, _clampVelocityModule.magnitude)
    OPX_SETTING(const MinMaxCurveData&, ClampVelocityModuleDrag, _clampVelocityModule.drag)
    OPX_SETTING(bool, ClampVelocityModuleInWorldSpace, _clampVelocityModule.inWorldSpace)
    OPX_SETTING(bool, ClampVelocityModuleSeparateAxis, _clampVelocityModule.separateAxis)
    OPX_SETTING(bool, ClampVelocityModuleMultiplyDragByParticleSize,
                _clampVelocityModule.multiplyDragByParticleSize)
    OPX_SETTING(bool, ClampVelocityModuleMultiplyDragByParticleVelocity,
                _clampVelocityModule.multiplyDragByParticleVelocity)
    OPX_SETTING(float, ClampVelocityModuleDampen, _clampVelocityModule.dampen)

    OPX_SETTING(bool, ForceModuleEnabled, _forceModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, ForceModuleXCurve, _forceModule.x)
    OPX_SETTING(const MinMaxCurveData&, ForceModuleYCurve, _forceModule.y)
    OPX_SETTING(const MinMaxCurveData&, ForceModuleZCurve, _forceModule.z)
    OPX_SETTING(bool, ForceModuleInWorldSpace, _forceModule.inWorldSpace)
    OPX_SETTING(bool, ForceModuleRandomizePerFrame, _forceModule.randomizePerFrame)

    OPX_SETTING(bool, ColorModuleEnabled, _colorModule.enabled)
    OPX_SETTING(const MinMaxGradientData&, ColorModuleGradient, _colorModule.gradient)
    OPX_SETTING(bool, ColorBySpeedModuleEnabled, _colorBySpeedModule.enabled)
    OPX_SETTING(const MinMaxGradientData&, ColorBySpeedModuleGradient, _colorBySpeedModule.gradient)
    OPX_SETTING(engine::Vec2, ColorBySpeedModuleRange, _colorBySpeedModule.range)

    OPX_SETTING(bool, SizeModuleEnabled, _sizeModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, SizeModuleCurve, _sizeModule.curve)
    OPX_SETTING(bool, SizeBySpeedModuleEnabled, _sizeBySpeedModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, SizeBySpeedModuleCurve, _sizeBySpeedModule.curve)
    OPX_SETTING(engine::Vec2, SizeBySpeedModuleRange, _sizeBySpeedModule.range)

    OPX_SETTING(bool, RotationModuleEnabled, _rotationModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, RotationModuleRate, _rotationModule.curve)
    OPX_SETTING(bool, RotationBySpeedModuleEnabled, _rotationBySpeedModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, RotationBySpeedModuleCurve, _rotationBySpeedModule.curve)
    OPX_SETTING(engine::Vec2, RotationBySpeedModuleRange, _rotationBySpeedModule.range)

    OPX_SETTING(bool, ExternalForcesModuleEnabled, _externalForcesModule.enabled)
    OPX_SETTING(float, ExternalForcesModuleMultiplier, _externalForcesModule.multiplier)

    OPX_SETTING(bool, SubEmitterModuleEnabled, _subEmitterModule.enabled)
    OPX_SETTING(int, SubEmitterModuleSubEmitterType, _subEmitterModule.subEmitterType)
    OPX_INHERITED(Color)
    OPX_INHERITED(Size)
    OPX_INHERITED(Rotation)
    OPX_INHERITED(Lifetime)
    OPX_INHERITED(Duration)

    OPX_SETTING(bool, UVModuleEnabled, _uvModule.enabled)
    OPX_SETTING(const MinMaxCurveData&, UVModuleCurve, _uvModule.frameOverTime)
    OPX_SETTING(int, UVModuleTilesX, _uvModule.tilesX)
    OPX_SETTING(int, UVModuleTilesY, _uvModule.tilesY)
    OPX_SETTING(int, UVModuleAnimationType, _uvModule.animationType)
    OPX_SETTING(int, UVModuleRowIndex, _uvModule.rowIndex)
    OPX_SETTING(float, UVModuleCycles, _uvModule.cycles)
    OPX_SETTING(bool, UVModuleRandomRow, _uvModule.randomRow)
    OPX_SETTING(int, UVModuleMode, _uvModule.mode)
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

    OPX_SETTING(bool, RendererOrthographic, _renderer.data.m_Orthographic)
    OPX_SETTING(float, RendererScale, _readOnlyState.renderScale)
    OPX_SETTING(int, RendererRenderMode, _renderer.data.m_RenderMode)
    OPX_SETTING(int, RendererSortMode, _renderer.data.m_SortMode)
    OPX_SETTING(float, RendererMaxParticleSize, _renderer.data.m_MaxParticleSize)
    OPX_SETTING(float, RendererCameraVelocityScale, _renderer.data.m_CameraVelocityScale)
    OPX_SETTING(float, RendererVelocityScale, _renderer.data.m_VelocityScale)
    OPX_SETTING(float, RendererLengthScale, _renderer.data.m_LengthScale)
    OPX_SETTING(float, RendererSortingFudge, _renderer.data.m_SortingFudge)
    OPX_SETTING(float, RendererNormalDirection, _renderer.data.m_NormalDirection)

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
