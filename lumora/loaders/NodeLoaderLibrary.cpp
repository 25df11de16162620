/*
 * Fills a name-to-loader map from a constant table and hands out loaders by scene node type. The
 * shared library is built on the first getInstance() call: the factory creates it, puts it in the
 * release pool and registers the table, and the static reference then keeps it alive. Loaders are
 * reference counted, so one lives as long as the map or another owner holds it.
 */
#include "lumora/loaders/NodeLoaderLibrary.h"

#include "lumora/loaders/ControlLoaders.h"
#include "lumora/loaders/LabelLoaders.h"
#include "lumora/loaders/LayerLoaders.h"
#include "lumora/loaders/MaskLoaders.h"
#include "lumora/loaders/MenuLoaders.h"
#include "lumora/loaders/OParticleSystemLoader.h"
#include "lumora/loaders/ORVFileLoader.h"
#include "lumora/loaders/ParticleLoaders.h"
#include "lumora/loaders/ScrollLoaders.h"
#include "lumora/loaders/SkeletonLoaders.h"
#include "lumora/loaders/SpriteLoaders.h"
#include "lumora/loaders/WidgetLoaders.h"

namespace lumora {
namespace {

template <typename Loader>
engine::RefPtr<NodeLoader> make() {
    return engine::adopt(new Loader());
}

// Holding a function instead of a loader lets the table be constexpr. Loaders are created when a
// library registers its defaults, so two libraries do not share built-in instances.
struct BuiltInType {
    const char* name;
    engine::RefPtr<NodeLoader> (*makeLoader)();
};

// ORVPolygonClippingNode and ORVPolygonClippingNode2 use the same loader class, but each name gets
// its own instance.
constexpr BuiltInType builtInTypes[] = {
    {"CCNode", make<NodeLoader>},
    {"CCLayer", make<LayerLoader>},
    {"CCLayerColor", make<LayerColorLoader>},
    {"CCLayerGradient", make<LayerGradientLoader>},
    {"CCSprite", make<SpriteLoader>},
    {"CCLabelBMFont", make<LabelBMFontLoader>},
    {"CCLabelTTF", make<LabelTTFLoader>},
    {"CCScale9Sprite", make<Scale9SpriteLoader>},
    {"CCScrollView", make<ScrollViewLoader>},
    {"ORVFile", make<ORVFileLoader>},
    {"CCMenu", make<MenuLoader>},
    {"CCMenuItemImage", make<MenuItemImageLoader>},
    {"CCControlButton", make<ControlButtonLoader>},
    {"CCParticleSystemQuad", make<ParticleSystemQuadLoader>},
    {"SkeletonAnimation", make<SkeletonAnimationLoader>},
    {"SkeletonAnimation4", make<SkeletonAnimation4Loader>},
    {"KelmFrameActionSprite", make<KelmFrameActionSpriteLoader>},
    {"PyrelParticleSystem", make<PyrelEngineParticleSystemQuadLoader>},
    {"OParticleSystem", make<OParticleSystemLoader>},
    {"ORVNodeButton", make<ORVNodeButtonLoader>},
    {"CCProgressTimer", make<ProgressTimerLoader>},
    {"UICheckBox", make<CheckBoxLoader>},
    {"UISlider", make<SliderLoader>},
    {"UIEditBox", make<EditBoxLoader>},
    {"CCTableView", make<TableViewLoader>},
    {"CCBlockTouchLayer", make<BlockTouchLayerLoader>},
    {"TiledPolygonSprite", make<TiledPolygonSpriteLoader>},
    {"OrvBakeNode", make<OrvBakeNodeLoader>},
    {"ORVPolygonClippingNode", make<PolygonClippingNodeLoader>},
    {"ORVPolygonClippingNode2", make<PolygonClippingNodeLoader>},
    {"MatteNode", make<MatteNodeLoader>},
    {"MatteRenderNode", make<MatteRenderNodeLoader>},
    {"OrvSafeAreaLayer", make<OrvSafeAreaLayerLoader>},
    {"CCOrvLabel", make<OrvLabelLoader>},
    {"CCSpriteI18n", make<SpriteI18nLoader>},
    {"CCVideoPlayer", make<VideoPlayerLoader>},
    {"CCLabelPlus", make<LabelPlusLoader>},
};

}  // namespace

NodeLoaderLibrary* NodeLoaderLibrary::newDefaultNodeLoaderLibrary() {
    NodeLoaderLibrary* const library = new NodeLoaderLibrary();
    // The pool owns the first reference from here on, so a caller that keeps the library must
    // retain it, as instance_ does.
    library->autorelease();
    library->registerDefaultNodeLoaders();
    return library;
}

NodeLoaderLibrary* NodeLoaderLibrary::getInstance() {
    if (!instance_)
        instance_ = newDefaultNodeLoaderLibrary();
    return instance_.get();
}

void NodeLoaderLibrary::destroyInstance() {
    instance_ = nullptr;
}

void NodeLoaderLibrary::registerDefaultNodeLoaders() {
    // The reference from makeLoader() lasts until the end of the statement. By then the map has
    // retained the loader, or, if the name was taken, the loader is freed.
    for (const auto& [name, makeLoader] : builtInTypes)
        registerNodeLoader(name, makeLoader().get());
}

// To replace a loader, unregister its name first. On the shared library, registering "CCSprite"
// straight away changes nothing, because the built-in SpriteLoader is already there.
void NodeLoaderLibrary::registerNodeLoader(const char* nodeType, NodeLoader* loader) {
    if (!loaders_.at(nodeType))
        loaders_.insert(nodeType, loader);
}

void NodeLoaderLibrary::unregisterNodeLoader(const char* nodeType) {
    loaders_.erase(nodeType);
}

NodeLoader* NodeLoaderLibrary::getNodeLoader(const char* nodeType) const {
    return loaders_.at(nodeType);
}

void NodeLoaderLibrary::purge(bool releaseLoaders) {
    if (!releaseLoaders) {
        // The extra reference offsets the one that clear() drops. A loader registered under two
        // names is retained twice, so the caller then owes two releases.
        for (const auto& [nodeType, loader] : loaders_)
            loader->retain();
    }
    loaders_.clear();
}

}  // namespace lumora
