/*
 * Defines how stored properties reach skeleton, baked skeleton and video nodes. The two skeleton
 * loaders share one table through skeletonProperties(), while the others keep theirs as static
 * locals in their constructors. Entries marked as ignored still count as applied, so these
 * properties are not passed on to NodeLoader.
 */
#include "lumora/loaders/SkeletonLoaders.h"

#include "engine/texture/SpriteFrame.h"
#include "lumora/bake/OrvBakeNode.h"
#include "lumora/loaders/PropertyTable.h"

namespace lumora {
namespace {

using namespace kind;
using engine::VideoPlayer;

/// Wraps a setter so that empty strings are skipped.
template <typename Setter>
auto unlessEmpty(Setter setter) {
    // The node is taken generically, so the wrapper works with member functions of different
    // classes. A skipped empty string still counts as applied, so no other table or fallback gets
    // it.
    return [setter](auto& node, const std::string& text) {
        if (!text.empty())
            (node.*setter)(text);
    };
}

// Built on the first call and shared afterwards. Its entries cast the node to SkeletonNode, so
// they affect a SkeletonNode4 only if that class derives from SkeletonNode.
const PropertyTable& skeletonProperties() {
    using skeleton::SkeletonNode;
    static const PropertiesOf<SkeletonNode> properties{
        {spineSkel, "dataFile", unlessEmpty(&SkeletonNode::setDataFile)},
        {spineAtlas, "atlasFile", unlessEmpty(&SkeletonNode::setAtlasFile)},
        {spineSkin, "skin", unlessEmpty(&SkeletonNode::setSkin)},
        {skelFrame, "frame", ignored},
        {check, "autoPlay", ignored},
        {check, "debugBones", ignored},
        {check, "debugSlots", ignored},
        {check, "debugBoundingRect", ignored},
    };
    return properties;
}

}  // namespace

SkeletonAnimationLoader::SkeletonAnimationLoader() {
    use(skeletonProperties());
}

SkeletonAnimation4Loader::SkeletonAnimation4Loader() {
    use(skeletonProperties());
}

OrvBakeNodeLoader::OrvBakeNodeLoader() {
    // The name "texture" occurs twice because lookups compare the type as well: a texture is set
    // directly, while a sprite frame contributes just its texture. A null frame leaves the node's
    // texture unchanged.
    static const PropertiesOf<OrvBakeNode> properties{
        {bakeDataFile, "bakeDataFile", &OrvBakeNode::setBakeDataFile},
        {bakeAnimation, "bakeAnimation",
         [](OrvBakeNode& node, const AnimationPlace& place) {
             node.setBakeFrame({place.animation, place.time, place.loop});
         }},
        {texture, "texture", &OrvBakeNode::setTexture},
        {spriteFrame, "texture",
         [](OrvBakeNode& node, engine::SpriteFrame* frame) {
             if (frame)
                 node.setTexture(frame->getTexture());
         }},
    };
    use(properties);
}

engine::Node* OrvBakeNodeLoader::createNode(engine::Node* /*parent*/, ORVReader* /*reader*/) {
    OrvBakeNode* const node = OrvBakeNode::create();
    node->scheduleUpdate();
    return node;
}

VideoPlayerLoader::VideoPlayerLoader() {
    static const PropertiesOf<VideoPlayer> properties{
        {check, "keepAspectRatio", &VideoPlayer::setKeepAspectRatioEnabled},
        {check, "fullScreen", &VideoPlayer::setFullScreenEnabled},
        {check, "autoPlay", ignored},
        {skelFrame, "frame", ignored},
        {videoConfig, "videoConfig", ignored},
    };
    use(properties);
}

}  // namespace lumora
