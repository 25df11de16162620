/*
 * Binds the stored properties of two particle system classes to their setters. Both loaders
 * install the shared emitter table and then a small table of their own for the image, which may be
 * a whole texture or a sprite frame. Besides showing the image, the helpers record its key and
 * sprite sheets with setParticlyKeyInfo(). For a frame, the loaders differ in where the sheets
 * come from: the reader in one, the frame itself in the other.
 */
#include "lumora/loaders/ParticleLoaders.h"

#include "engine/base/Log.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/Texture.h"
#include "lumora/loaders/PropertyTable.h"
#include "lumora/reader/ORVReader.h"

namespace lumora {
namespace {

using namespace kind;
using engine::ParticleEmitter;
using engine::ParticleSystemQuad;

/// Returns a setter that passes a value to `setValue` and its variance to `setVariance`.
template <typename Parameter>
auto both(void (ParticleEmitter::*setValue)(Parameter), void (ParticleEmitter::*setVariance)(Parameter)) {
    return [setValue, setVariance](ParticleEmitter& system, const auto& stored) {
        // The parts are bound by position, so the value must be the first member of the stored
        // pair and the variance the second. The generic parameter lets floats and colors share
        // this code.
        const auto& [value, variance] = stored;
        (system.*setValue)(value);
        (system.*setVariance)(variance);
    };
}

const PropertyTable& emitterProperties() {
    using Emitter = ParticleEmitter;
    // Built on the first call and then shared by both loaders, so the returned reference stays
    // valid. A floatVar entry feeds two setters: a stored life of 2 with variance 0.5 calls
    // setLife(2) and setLifeVar(0.5).
    static const PropertiesOf<Emitter> properties{
        {integerLabeled, "emitterMode", &Emitter::setEmitterMode},
        {integerLabeled, "positionType", &Emitter::setPositionType},
        {point, "posVar", &Emitter::setPosVar},
        {point, "gravity", &Emitter::setGravity},
        {floatValue, "emissionRate", &Emitter::setEmissionRate},
        {floatValue, "duration", &Emitter::setDuration},
        {integer, "totalParticles", &Emitter::setTotalParticles},
        {floatVar, "life", both(&Emitter::setLife, &Emitter::setLifeVar)},
        {floatVar, "startSize", both(&Emitter::setStartSize, &Emitter::setStartSizeVar)},
        {floatVar, "endSize", both(&Emitter::setEndSize, &Emitter::setEndSizeVar)},
        {floatVar, "startSpin", both(&Emitter::setStartSpin, &Emitter::setStartSpinVar)},
        {floatVar, "endSpin", both(&Emitter::setEndSpin, &Emitter::setEndSpinVar)},
        {floatVar, "angle", both(&Emitter::setAngle, &Emitter::setAngleVar)},
        {floatVar, "speed", both(&Emitter::setSpeed, &Emitter::setSpeedVar)},
        {floatVar, "tangentialAccel", both(&Emitter::setTangentialAccel, &Emitter::setTangentialAccelVar)},
        {floatVar, "radialAccel", both(&Emitter::setRadialAccel, &Emitter::setRadialAccelVar)},
        {floatVar, "startRadius", both(&Emitter::setStartRadius, &Emitter::setStartRadiusVar)},
        {floatVar, "endRadius", both(&Emitter::setEndRadius, &Emitter::setEndRadiusVar)},
        {floatVar, "rotatePerSecond", both(&Emitter::setRotatePerSecond, &Emitter::setRotatePerSecondVar)},
        {color4FVar, "startColor", both(&Emitter::setStartColor, &Emitter::setStartColorVar)},
        {color4FVar, "endColor", both(&Emitter::setEndColor, &Emitter::setEndColorVar)},
        {check, "emitFirstFrameEnabled", &Emitter::setEmitFirstFrameEnabled},
        {blendFunc, "blendFunc", &Emitter::setBlendFunc},
    };
    return properties;
}

template <typename System>
void showTexture(System& system, engine::Texture* texture, const ORVReader* reader) {
    // Returning here leaves the system's texture and key as they were, and keeps getPath() from
    // being called on null.
    if (!texture) {
        engine::log("The texture of a particle system is missing");
        return;
    }
    system.setTexture(texture);
    // False marks the key as a texture path. showFrame() passes true with the name of the frame,
    // or false if that name is empty.
    system.setParticlyKeyInfo(false, texture->getPath(), reader->getPlist());
}

/// Sets the particle frame. `sheets` are the sprite sheets to search for it after a texture merge.
template <typename System>
void showFrame(System& system, engine::SpriteFrame* frame, const std::set<std::string>& sheets) {
    // The frame is used without a check, so callers must rule out null.
    system.setParticlyKeyInfo(!frame->getName().empty(), frame->getName(), sheets);
    system.setDisplayFrame(frame);
}

}  // namespace

ParticleSystemQuadLoader::ParticleSystemQuadLoader() {
    static const PropertiesOf<ParticleSystemQuad> properties{
        {texture, "texture", showTexture<ParticleSystemQuad>},
        {spriteFrame, "texture",
         [](ParticleSystemQuad& system, engine::SpriteFrame* frame, const ORVReader* reader) {
             // Unlike a missing texture, a missing frame is skipped without a log entry.
             if (frame)
                 showFrame(system, frame, reader->getPlist());
         }},
    };
    use(emitterProperties());
    use(properties);
}

PyrelEngineParticleSystemQuadLoader::PyrelEngineParticleSystemQuadLoader() {
    static const PropertiesOf<PyrelEngineParticleSystemQuad> properties{
        {texture, "texture", showTexture<PyrelEngineParticleSystemQuad>},
        {spriteFrame, "displayFrame",
         [](PyrelEngineParticleSystemQuad& system, engine::SpriteFrame* frame) {
             // The sheet comes from the frame, so this setter needs no reader and takes two
             // parameters.
             if (frame)
                 showFrame(system, frame, {frame->getPlist()});
         }},
    };
    use(emitterProperties());
    use(properties);
}

}  // namespace lumora
