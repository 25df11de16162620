#pragma once

#include <string>

#include "engine/scene/Node.h"
#include "engine_ext/oparticle/StoredData.h"

namespace engine {
class SpriteFrame;
class Texture;
}  // namespace engine

namespace OPX {

/// A particle system built from modules. It is not implemented yet: the setters ignore their values, nothing
/// is drawn, and the first instance logs a notice.
class OParticleSystem : public engine::Node {
public:
    static OParticleSystem* create();
    bool init() override;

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
};

}  // namespace OPX
