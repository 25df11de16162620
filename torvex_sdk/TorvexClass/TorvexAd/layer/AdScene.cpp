/*
 * Reads an ad's scene file and ties the named nodes in it to the root object that the loader
 * creates. The constructor registers the expected names, onAssignORVMemberVariable() fills in the
 * nodes, and onNodeLoaded() reports the names that are still null.
 */
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

#include "engine/files/FileUtils.h"
#include "lumora/binary/BinNodeLoaderLibrary.h"
#include "lumora/binary/BinReader.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

using lumora::ORVAnimationManager;

engine::Node* readAdScene(const std::string& file, const std::string& className,
                          const engine::RefPtr<lumora::NodeLoader>& loader) {
    if (!engine::FileUtils::getInstance()->isFileExist(file))
        return nullptr;
    lumora::NodeLoaderLibrary* const library = lumora::BinNodeLoaderLibrary::newDefaultNodeLoaderLibrary();
    library->registerNodeLoader(className.c_str(), loader.get());
    return lumora::BinReader::create(library)->readNodeGraphFromFile(file.c_str());
}

AdScene::AdScene(std::initializer_list<const char*> memberNames) {
    // The entry is needed even while it is null, because member() uses at(), which throws for a
    // name that is not in the map.
    for (const char* const name : memberNames)
        members_[name] = nullptr;
}

bool AdScene::onAssignORVMemberVariable(engine::RefCounted*, const char* name, engine::Node* node) {
    const auto found = members_.find(name);
    if (found == members_.end())
        return false;
    // If a name occurs twice in the scene, the later node replaces the earlier one.
    found->second = node;
    return true;
}

void AdScene::onNodeLoaded(engine::Node*, lumora::NodeLoader*) {
    for (const auto& [name, node] : members_)
        if (!node)
            torvex::sdkLog().error("assertion failed: the scene has no node {}", name);
}

void playFirstSequence(engine::Node* root) {
    ORVAnimationManager* const player = ORVAnimationManager::fromNode(root);
    if (player && !player->getRunningSequenceName() && player->getSequence(player->getAutoPlaySequenceId()))
        player->runAnimations(player->getAutoPlaySequenceId(), 0);
}
