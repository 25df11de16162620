/*
 * Adapts the loading of two node types to binary scenes. The button loader registers its property
 * table on top of the general control properties. The particle loader lets its base class set the
 * image first, and then makes the emitter's position type grouped if the engine settings ask for
 * it.
 */
#include "lumora/binary/BinLoaders.h"

#include "engine/base/EngineConfig.h"
#include "lumora/loaders/PropertyTable.h"

namespace lumora {
namespace {

using namespace kind;

// A node that is not a particle emitter makes the cast null and is left as it is.
void makeGrouped(engine::Node* node) {
    if (engine::ParticleEmitter* const system = dynamic_cast<engine::ParticleEmitter*>(node))
        system->setPositionType(engine::ParticleEmitter::positionGrouped);
}

}  // namespace

BinEXControlButtonLoader::BinEXControlButtonLoader() {
    static const PropertiesOf<EXControlButton> properties{
        {check, "zoomOnTouchDown", &EXControlButton::setZoomOnTouchDown},
        {size, "preferedSize", &EXControlButton::setPreferredSize},
        {floatValue, "scaleRatio", &EXControlButton::setScaleRatio},
    };
    use(properties);
}

void BinParticleSystemQuadLoader::onHandlePropTypeTexture(engine::Node* node, engine::Node* parent,
                                                          const std::string& name, engine::Texture* texture,
                                                          ORVReader* reader) {
    ParticleSystemQuadLoader::onHandlePropTypeTexture(node, parent, name, texture, reader);
    if (EngineConfig::isCCBParticlePositionTypeSettable())
        makeGrouped(node);
}

void BinParticleSystemQuadLoader::onHandlePropTypeSpriteFrame(engine::Node* node, engine::Node* parent,
                                                              const std::string& name,
                                                              engine::SpriteFrame* frame, ORVReader* reader) {
    const bool usesSheet = EngineConfig::isCCBParticleUseTexturePlist();
    // With the sheet setting on, the image is stored under displayFrame, but the base class still
    // receives it as texture, the name passed on in both modes.
    if (name == (usesSheet ? "displayFrame" : "texture")) {
        ParticleSystemQuadLoader::onHandlePropTypeSpriteFrame(node, parent, "texture", frame, reader);
    } else if (usesSheet) {
        logUnexpected(name);
    }
    if (EngineConfig::isParticlePositionTypeGroupWhenSetTexture())
        makeGrouped(node);
}

}  // namespace lumora
