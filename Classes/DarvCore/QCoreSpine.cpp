/*
 * Creates skeleton animation nodes, either directly from files or through two caches shared by the
 * whole class, one for atlases and one for skeleton data. The cached path fetches the atlas first,
 * because skeleton data is tied to the atlas it was read with: once a changed picture forces a new
 * atlas, the skeleton is read again too. The nodes also report when they leave the scene, and can
 * change parents without interrupting their animation.
 */
#include "Classes/DarvCore/QCoreSpine.h"

#include <algorithm>

#include "Classes/DarvCore/QJAVA.h"
#include "engine/files/FileUtils.h"
#include "skeleton/AttachmentLoader.h"
#include "skeleton/BinaryReader.h"
#include "skeleton/TextureLoader.h"

using engine::RefPtr;
using skeleton::Atlas;
using skeleton::SkeletonData;

namespace {

/// Returns false if a hot update has replaced one of the pictures since the atlas was loaded, or if one could
/// not be read then and now can.
bool hasCurrentPictures(const Atlas& atlas, const std::string& atlasFile) {
    // Each page's picture is requested again from the texture cache and compared by pointer, so a
    // different texture object means that the atlas is out of date. A page that was unreadable and
    // still is compares null with null and counts as current.
    return std::all_of(
        atlas.getPages().begin(), atlas.getPages().end(), [&](const skeleton::AtlasPage& page) {
            const std::string path =
                engine::FileUtils::getInstance()->fullPathFromRelativeFile(page.name, atlasFile);
            return page.texture == skeleton::TextureLoader::fromCache().load(path);
        });
}

}  // namespace

// The caches are leaked on purpose: their textures must not be destroyed at exit, when the GL context no
// longer exists.
engine::FileCache<RefPtr<Atlas>>& QCoreSpine::_mAtlasMap = *new engine::FileCache<RefPtr<Atlas>>();
engine::FileCache<QCoreSpine::CachedSkeleton>& QCoreSpine::_mSkeletonDataMap =
    *new engine::FileCache<CachedSkeleton>();

QCoreSpine* QCoreSpine::createWithData(SkeletonData* data) {
    QCoreSpine* const node = engine::create<QCoreSpine>();
    // The cached path passes null when the skeleton could not be obtained, so the result of
    // initWithData() must be checked.
    return node->initWithData(data) ? node : nullptr;
}

QCoreSpine* QCoreSpine::createWithJsonFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    QCoreSpine* const node = engine::create<QCoreSpine>();
    // onExit() passes this name to the exit callback.
    node->setDataName(skeletonFile);
    return node->initWithJsonFile(skeletonFile, atlas, scale) ? node : nullptr;
}

QCoreSpine* QCoreSpine::createWithJsonFile(const std::string& skeletonFile, const std::string& atlasFile,
                                           float scale) {
    // This atlas does not go through _mAtlasMap, unlike the one in createWithBinaryFileAndCache().
    return createWithJsonFile(skeletonFile, Atlas::create(atlasFile), scale);
}

QCoreSpine* QCoreSpine::createWithBinaryFile(const std::string& skeletonFile, Atlas* atlas, float scale) {
    QCoreSpine* const node = engine::create<QCoreSpine>();
    node->setDataName(skeletonFile);
    return node->initWithBinaryFile(skeletonFile, atlas, scale) ? node : nullptr;
}

QCoreSpine* QCoreSpine::createWithBinaryFile(const std::string& skeletonFile, const std::string& atlasFile,
                                             float scale) {
    return createWithBinaryFile(skeletonFile, Atlas::create(atlasFile), scale);
}

QCoreSpine* QCoreSpine::createWithBinaryFileAndCache(const std::string& skeletonFile,
                                                     const std::string& atlasFile, float scale) {
    // The skeleton data is shared between nodes, so the scale is applied to the node and not to
    // the data.
    QCoreSpine* const node = createWithData(getSkeletonDataByName(skeletonFile, getAtlasByName(atlasFile)));
    if (node)
        node->setScale(scale);
    return node;
}

Atlas* QCoreSpine::getAtlasByName(const std::string& atlasFile) {
    const RefPtr<Atlas>* const known = _mAtlasMap.find(atlasFile);
    if (known && hasCurrentPictures(**known, atlasFile))
        return known->get();
    Atlas* const atlas = Atlas::create(atlasFile);
    // A failed load is not stored, so the next call tries again.
    if (atlas)
        _mAtlasMap.add(atlasFile, atlas);
    return atlas;
}

SkeletonData* QCoreSpine::getSkeletonDataByName(const std::string& skeletonFile, Atlas* atlas) {
    const CachedSkeleton* const known = _mSkeletonDataMap.find(skeletonFile);
    // A different atlas object makes the entry unusable, even if it came from the same file.
    // Without an atlas, any cached data for this file is accepted, so a skeleton that was read
    // before can still be shown when its atlas fails to load.
    if (known && (!atlas || known->atlas == atlas))
        return known->data.get();
    if (!atlas)
        return nullptr;
    skeleton::AtlasAttachmentLoader loader(atlas);
    SkeletonData* const data = skeleton::BinaryReader(loader).readFile(skeletonFile);
    if (data)
        _mSkeletonDataMap.add(skeletonFile, {data, atlas});
    return data;
}

float QCoreSpine::getTimeLineDuration(const std::string& name) const {
    const skeleton::Animation* const animation = findAnimation(name);
    return animation ? animation->duration : 0;
}

void QCoreSpine::onExit() {
    if (const ExitCallback callback = _cbOnExit)
        callback(_dataName, this);
    // Skip SkeletonNode::onExit(), which unschedules the update, so that the animation resumes when the node
    // enters the scene again.
    engine::Node::onExit();  // NOLINT(bugprone-parent-virtual-call)
}

void QCoreSpine::changeToOtherParent(engine::Node* parent) {
    QJAVA::reportLog("QCoreSpine changeToOtherParent start" + getName());
    // The old parent may hold the last reference, so this one keeps the node alive between the two
    // parents.
    const RefPtr<QCoreSpine> alive(this);
    // Taking the callback out keeps the move from being reported as an exit, since the removal
    // below runs onExit().
    ExitCallback callback = std::exchange(_cbOnExit, nullptr);
    removeFromParentAndCleanup(false);
    _cbOnExit = std::move(callback);
    parent->addChild(this, 0, invalidTag);
    QJAVA::reportLog("QCoreSpine changeToOtherParent end" + getName());
}
