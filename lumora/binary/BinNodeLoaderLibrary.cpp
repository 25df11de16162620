/*
 * Maps the node type names stored in binary scenes to the loaders that build those nodes. The
 * factory creates a library, hands it to the release pool and fills it before returning it, so
 * callers can add their own types straight away. Some types get loaders made for binary scenes,
 * the others the general ones.
 */
#include "lumora/binary/BinNodeLoaderLibrary.h"

#include "lumora/binary/BinLoaders.h"
#include "lumora/loaders/LabelLoaders.h"
#include "lumora/loaders/LayerLoaders.h"
#include "lumora/loaders/MenuLoaders.h"
#include "lumora/loaders/ORVFileLoader.h"
#include "lumora/loaders/ScrollLoaders.h"

namespace lumora {

BinNodeLoaderLibrary* BinNodeLoaderLibrary::newDefaultNodeLoaderLibrary() {
    BinNodeLoaderLibrary* const library = new BinNodeLoaderLibrary();
    library->autorelease();
    library->registerDefaultNodeLoaders();
    return library;
}

void BinNodeLoaderLibrary::registerDefaultNodeLoaders() {
    const auto add = [this](const char* nodeType, NodeLoader* loader) {
        // adopt() takes over the reference that new created and gives it up at the end of this
        // statement, so from then on the loader lives only through the library's own reference.
        registerNodeLoader(nodeType, engine::adopt(loader).get());
    };
    add("CCNode", new NodeLoader());
    add("CCLayer", new LayerLoader());
    add("CCLayerColor", new LayerColorLoader());
    add("CCLayerGradient", new LayerGradientLoader());
    add("CCSprite", new SpriteLoader());
    add("CCLabelBMFont", new LabelBMFontLoader());
    add("CCLabelTTF", new LabelTTFLoader());
    add("CCScale9Sprite", new Scale9SpriteLoader());
    add("CCScrollView", new ScrollViewLoader());
    add("CCBFile", new ORVFileLoader());
    add("CCMenu", new MenuLoader());
    add("CCMenuItemImage", new MenuItemImageLoader());
    add("CCControlButton", new ControlButtonLoader());
    add("CCParticleSystemQuad", new BinParticleSystemQuadLoader());
    add("KelmFrameActionSprite", new BinKelmFrameActionSpriteLoader());
    add("CCProgressTimerLoader", new ProgressTimerLoader());
    add("PyrelParticleSystem", new BinPyrelEngineParticleSystemQuadLoader());
    add("CCProgressTimer", new ProgressTimerLoader());
    add("EXControlButton", new BinEXControlButtonLoader());
}

}  // namespace lumora
