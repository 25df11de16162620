/*
 * Builds a registry from node type names to loaders. A new library goes to the release pool and is
 * then filled from a constant table that pairs each name with a factory function. Names with a
 * null factory are not registered, so looking one up gives null, as for an unknown name.
 */
#include "lumora/NodeLoaderLibrary.h"

#include "lumora/LayerLoader.h"
#include "lumora/ORVFileLoader.h"

namespace lumora {
namespace {

// Each instantiation is a plain function of the same signature, so the constant table can point to
// it and no loader exists before registration.
template <typename Loader>
engine::RefPtr<NodeLoader> make() {
    return engine::adopt(new Loader());
}

struct BuiltInType {
    const char* name;
    // Called anew whenever the defaults are registered, so two libraries never share a built-in
    // loader.
    engine::RefPtr<NodeLoader> (*makeLoader)();
};

// Null where the loader is not written yet: nodes of such a type are left out of their scene.
constexpr BuiltInType builtInTypes[] = {
    {"CCNode", make<NodeLoader>},
    {"CCLayer", make<LayerLoader>},
    {"CCLayerColor", nullptr},
    {"CCLayerGradient", nullptr},
    {"CCSprite", nullptr},
    {"CCLabelBMFont", nullptr},
    {"CCLabelTTF", nullptr},
    {"CCScale9Sprite", nullptr},
    {"CCScrollView", nullptr},
    {"ORVFile", make<ORVFileLoader>},
    {"CCMenu", nullptr},
    {"CCMenuItemImage", nullptr},
    {"CCControlButton", nullptr},
    {"CCParticleSystemQuad", nullptr},
    {"SkeletonAnimation", nullptr},
    {"SkeletonAnimation4", nullptr},
    {"KelmFrameActionSprite", nullptr},
    {"PyrelParticleSystem", nullptr},
    {"OParticleSystem", nullptr},
    {"ORVNodeButton", nullptr},
    {"CCProgressTimer", nullptr},
    {"UICheckBox", nullptr},
    {"UISlider", nullptr},
    {"UIEditBox", nullptr},
    {"CCTableView", nullptr},
    {"CCBlockTouchLayer", nullptr},
    {"TiledPolygonSprite", nullptr},
    {"OrvBakeNode", nullptr},
    {"ORVPolygonClippingNode", nullptr},
    {"ORVPolygonClippingNode2", nullptr},
    {"MatteNode", nullptr},
    {"MatteRenderNode", nullptr},
    {"OrvSafeAreaLayer", nullptr},
    {"CCOrvLabel", nullptr},
    {"CCSpriteI18n", nullptr},
    {"CCVideoPlayer", nullptr},
    {"CCLabelPlus", nullptr},
};

}  // namespace

NodeLoaderLibrary* NodeLoaderLibrary::newDefaultNodeLoaderLibrary() {
    NodeLoaderLibrary* const library = new NodeLoaderLibrary();
    library->autorelease();
    // The object is exactly a NodeLoaderLibrary, so an override in a derived class does not run
    // here.
    library->registerDefaultNodeLoaders();
    return library;
}

void NodeLoaderLibrary::registerDefaultNodeLoaders() {
    for (const auto& [name, makeLoader] : builtInTypes) {
        if (makeLoader) {
            // The temporary pointer keeps the loader alive until the call returns. If the name was
            // taken, the new loader is dropped here.
            registerNodeLoader(name, makeLoader().get());
        }
    }
}

void NodeLoaderLibrary::registerNodeLoader(const char* nodeType, NodeLoader* loader) {
    // Replacing a loader takes an unregister first: a second loader for "CCLayer" is ignored while
    // the first is in the map.
    if (!loaders_.at(nodeType)) {
        loaders_.insert(nodeType, loader);
    }
}

void NodeLoaderLibrary::unregisterNodeLoader(const char* nodeType) {
    loaders_.erase(nodeType);
}

NodeLoader* NodeLoaderLibrary::getNodeLoader(const char* nodeType) const {
    return loaders_.at(nodeType);
}

}  // namespace lumora
