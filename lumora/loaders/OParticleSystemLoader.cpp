/*
 * Applies stored properties to a particle system by matching both their name and their C++ type. A
 * typed handler passes the value to change(), which looks up the setter in a map built once and
 * calls it if its parameter type fits. An unknown name goes on to the LoaderOf handler, while a
 * known name with an unfitting type is logged and dropped. Frames, textures and blend functions
 * take another way, through the property table that the constructor installs. To add a setting
 * whose type the variant already covers, one map entry is enough.
 */
#include "lumora/loaders/OParticleSystemLoader.h"

#include <type_traits>

#include "lumora/loaders/PropertyTable.h"

namespace lumora {

using OPX::OParticleSystem;

// A table entry for a setting whose setter is "set" followed by the setting's name.
#define SETTING(NAME) \
    { #NAME, &OParticleSystem::set##NAME }

// The variant alternative of an entry follows from the parameter type of its setter, so that type
// must be one that Setter lists. Keys are views of string literals, which last for the whole run.
// EmissionModuleBurst and useMaterialFile are written out because their setters do not follow the
// "set" plus name pattern.
const std::map<std::string_view, OParticleSystemLoader::Setter>& OParticleSystemLoader::getSettings() {
    static const std::map<std::string_view, Setter> settings{
        SETTING(PositionZ),
        SETTING(Rotation3D),
        SETTING(LengthInSec),
        SETTING(StartDelay),
        SETTING(Speed),
        SETTING(RandomSeed),
        SETTING(Looping),
        SETTING(Prewarm),
        SETTING(ScalingMode),
        SETTING(PlayOnAwake),
        SETTING(UseLocalSpace),
        SETTING(InitialModuleLifetime),
        SETTING(InitialModuleSpeed),
        SETTING(InitialModuleSize),
        SETTING(InitialModuleRotation),
        SETTING(InitialModuleColor),
        SETTING(InitialModuleGravityModifier),
        SETTING(InitialModuleInheritVelocity),
        SETTING(InitialModuleMaxNumParticles),
        SETTING(EmissionModuleEnabled),
        SETTING(EmissionModuleType),
        SETTING(EmissionModuleRate),
        {"EmissionModuleBurst", &OParticleSystem::setEmissionModuleBurstData},
        SETTING(ShapeModuleEnabled),
        SETTING(ShapeModuleType),
        SETTING(ShapeModuleRadius),
        SETTING(ShapeModuleRadiusThickness),
        SETTING(ShapeModuleBurstSpread),
        SETTING(ShapeModuleSpreadSpaceThickness),
        SETTING(ShapeModuleAngle),
        SETTING(ShapeModuleLength),
        SETTING(ShapeModuleArc),
        SETTING(ShapeModuleBoxX),
        SETTING(ShapeModuleBoxY),
        SETTING(ShapeModuleBoxZ),
        SETTING(ShapeModuleRandomDirection),
        SETTING(VelocityModuleEnabled),
        SETTING(VelocityModuleXCurve),
        SETTING(VelocityModuleYCurve),
        SETTING(VelocityModuleZCurve),
        SETTING(VelocityModuleInWorldSpace),
        SETTING(ClampVelocityModuleEnabled),
        SETTING(ClampVelocityModuleXCurve),
        SETTING(ClampVelocityModuleYCurve),
        SETTING(ClampVelocityModuleZCurve),
        SETTING(ClampVelocityModuleMagnitude),
        SETTING(ClampVelocityModuleDrag),
        SETTING(ClampVelocityModuleInWorldSpace),
        SETTING(ClampVelocityModuleSeparateAxis),
        SETTING(ClampVelocityModuleMultiplyDragByParticleSize),
        SETTING(ClampVelocityModuleMultiplyDragByParticleVelocity),
        SETTING(ClampVelocityModuleDampen),
        SETTING(ForceModuleEnabled),
        SETTING(ForceModuleXCurve),
        SETTING(ForceModuleYCurve),
        SETTING(ForceModuleZCurve),
        SETTING(ForceModuleInWorldSpace),
        SETTING(ForceModuleRandomizePerFrame),
        SETTING(ColorModuleEnabled),
        SETTING(ColorModuleGradient),
        SETTING(ColorBySpeedModuleEnabled),
        SETTING(ColorBySpeedModuleGradient),
        SETTING(ColorBySpeedModuleRange),
        SETTING(SizeModuleEnabled),
        SETTING(SizeModuleCurve),
        SETTING(SizeBySpeedModuleEnabled),
        SETTING(SizeBySpeedModuleCurve),
        SETTING(SizeBySpeedModuleRange),
        SETTING(RotationModuleEnabled),
        SETTING(RotationModuleRate),
        SETTING(RotationBySpeedModuleEnabled),
        SETTING(RotationBySpeedModuleCurve),
        SETTING(RotationBySpeedModuleRange),
        SETTING(ExternalForcesModuleEnabled),
        SETTING(ExternalForcesModuleMultiplier),
        SETTING(SubEmitterModuleEnabled),
        SETTING(SubEmitterModuleSubEmitterType),
        SETTING(SubEmitterModuleInheritColor),
        SETTING(SubEmitterModuleInheritSize),
        SETTING(SubEmitterModuleInheritRotation),
        SETTING(SubEmitterModuleInheritLifetime),
        SETTING(SubEmitterModuleInheritDuration),
        SETTING(UVModuleEnabled),
        SETTING(UVModuleCurve),
        SETTING(UVModuleTilesX),
        SETTING(UVModuleTilesY),
        SETTING(UVModuleAnimationType),
        SETTING(UVModuleRowIndex),
        SETTING(UVModuleCycles),
        SETTING(UVModuleRandomRow),
        SETTING(UVModuleMode),
        SETTING(UVModuleFrameNamePrefix),
        SETTING(UVModuleFrameStartIndex),
        SETTING(UVModuleFrameEndIndex),
        SETTING(UVModuleFrameCount),
        SETTING(RendererOrthographic),
        SETTING(RendererScale),
        SETTING(RendererRenderMode),
        SETTING(RendererSortMode),
        SETTING(RendererMaxParticleSize),
        SETTING(RendererCameraVelocityScale),
        SETTING(RendererVelocityScale),
        SETTING(RendererLengthScale),
        SETTING(RendererSortingFudge),
        SETTING(RendererNormalDirection),
        {"useMaterialFile", &OParticleSystem::setUseMaterialFile},
        SETTING(MaterialFile),
    };
    return settings;
}
#undef SETTING

OParticleSystemLoader::OParticleSystemLoader() {
    // The name "texture" appears twice because a texture property that resolves to a sprite frame
    // arrives as a frame, which needs setDisplayFrame() instead of setTexture().
    static const PropertiesOf<OParticleSystem> properties{
        {kind::spriteFrame, "displayFrame", &OParticleSystem::setDisplayFrame},
        {kind::texture, "texture", &OParticleSystem::setTexture},
        {kind::spriteFrame, "texture", &OParticleSystem::setDisplayFrame},
        {kind::blendFunc, "blendFunc", &OParticleSystem::setBlendFunc},
    };
    use(properties);
}

template <typename Value>
bool OParticleSystemLoader::change(engine::Node* node, const std::string& name, Value value) {
    OParticleSystem* const system = dynamic_cast<OParticleSystem*>(node);
    const auto found = getSettings().find(name);
    // The cast gives null for a node of another class. Such a node goes to the base class even if
    // the name is a setting.
    if (!system || found == getSettings().end())
        return false;
    // get_if() returns null unless the setter takes exactly Value, so a float is not narrowed for
    // an int setter. Its result points to a member pointer, hence the second star in the call.
    if (const auto* const setter = std::get_if<SetterFor<Value>>(&found->second)) {
        (system->**setter)(value);
        return true;
    }
    // The handlers below deliver no uint32_t, so an int is converted for setters that take one.
    // The nested call finds its alternative at once and does not recurse further. A stored 7 stays
    // 7, and -1 becomes 4294967295.
    if constexpr (std::is_same_v<Value, int>) {
        if (std::holds_alternative<SetterFor<uint32_t>>(found->second))
            return change(node, name, static_cast<uint32_t>(value));
    }
    // The setter takes some other type. Returning true keeps the calling handler from passing the
    // value on to the base class as an unknown name.
    logUnexpected(name);
    return true;
}

// The value type is spelled out in change<ARGUMENT> because deduction would turn const
// std::string& into std::string. SetterFor<std::string> is not an alternative of Setter, so
// get_if() would not compile.
#define SETTING_HANDLER(TYPE, ARGUMENT)                                                          \
    void OParticleSystemLoader::onHandlePropType##TYPE(engine::Node* node, engine::Node* parent, \
                                                       const std::string& name, ARGUMENT value,  \
                                                       ORVReader* reader) {                      \
        if (!change<ARGUMENT>(node, name, value)) {                                              \
            LoaderOf::onHandlePropType##TYPE(node, parent, name, value, reader);                 \
        }                                                                                        \
    }
// Property types that share a C++ type reach the same settings: Check and SeparatorCheck both fit
// bool setters, and String and MaterialFile both fit const std::string& setters.
SETTING_HANDLER(Float, float)
SETTING_HANDLER(Integer, int)
SETTING_HANDLER(FloatXY, engine::Vec2)
SETTING_HANDLER(FloatXYZ, engine::Vec3)
SETTING_HANDLER(Check, bool)
SETTING_HANDLER(SeparatorCheck, bool)
SETTING_HANDLER(String, const std::string&)
SETTING_HANDLER(MaterialFile, const std::string&)
SETTING_HANDLER(MinMaxCurveData, const OPX::MinMaxCurveData&)
SETTING_HANDLER(MinMaxGradientData, const OPX::MinMaxGradientData&)
SETTING_HANDLER(EmissionData, const OPX::EmissionData&)
#undef SETTING_HANDLER

void OParticleSystemLoader::onHandlePropTypeIntegerLabeled(engine::Node* node, engine::Node* parent,
                                                           const std::string& name, int value,
                                                           ORVReader* reader) {
    // Labeled integers carry a plain int, so they share the settings lookup and the unsigned
    // conversion. A name that is no setting ends in the base class's Integer handler, not in its
    // labeled one.
    onHandlePropTypeInteger(node, parent, name, value, reader);
}

}  // namespace lumora
