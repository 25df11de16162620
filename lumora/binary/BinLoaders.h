#pragma once

#include "engine_ext/ui/EXControlButton.h"
#include "lumora/loaders/ControlLoaders.h"
#include "lumora/loaders/ParticleLoaders.h"
#include "lumora/loaders/SpriteLoaders.h"

/// The loaders that only binary scenes have. The other node types have the same loaders in all scenes.
namespace lumora {

using BinKelmFrameActionSpriteLoader = KelmFrameActionSpriteLoader;
using BinPyrelEngineParticleSystemQuadLoader = PyrelEngineParticleSystemQuadLoader;

class BinEXControlButtonLoader : public LoaderOf<EXControlButton, ControlLoader> {
public:
    BinEXControlButtonLoader();
};

/// Loads the engine's own particle systems. Settings of EngineConfig decide which property holds the image,
/// and whether an image makes the position type grouped.
class BinParticleSystemQuadLoader : public ParticleSystemQuadLoader {
protected:
    void onHandlePropTypeTexture(engine::Node* node, engine::Node* parent, const std::string& name,
                                 engine::Texture* texture, ORVReader* reader) override;
    void onHandlePropTypeSpriteFrame(engine::Node* node, engine::Node* parent, const std::string& name,
                                     engine::SpriteFrame* frame, ORVReader* reader) override;
};

}  // namespace lumora
