/*
 * Connects nodes to the game's objects and to scripts. Member variables are offered to the target
 * object first and custom properties to the node itself, with the reader's own assigner as the
 * fallback for both. Script names and the links between embedded scenes go through scriptManager_,
 * which readFileLumora() sets up with the animation manager, so the latter has to exist before.
 */
#include "lumora/reader/ORVReader.h"

#include <algorithm>

#include "engine/base/LogOnce.h"
#include "lumora/loaders/NodeLoader.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {

// ---- Binding to the game's objects

engine::RefCounted* ORVReader::getTarget(int targetType) const {
    switch (static_cast<TargetType>(targetType)) {
        case TargetType::DocumentRoot:
            return animationManager_->getRootNode();
        case TargetType::Owner:
            return owner_.get();
        default:
            return nullptr;
    }
}

void ORVReader::assignORVMemberVariable(int targetType, const std::string& memberName,
                                        const std::string& className, engine::Node* node) {
    // Without a target nobody is asked, not even assigner_, because both callbacks need an object
    // to assign to.
    engine::RefCounted* const target = getTarget(targetType);
    if (!target)
        return;
    const auto offerTo = [&](ORVMemberVariableAssigner* assigner) {
        // Both callbacks run, but only the result of this one decides whether the member counts as
        // taken.
        const bool taken = assigner->onAssignORVMemberVariable(target, memberName.c_str(), node);
        assigner->onAssignORVMemberVariableWithClass(target, memberName.c_str(), node, className);
        return taken;
    };
    ORVMemberVariableAssigner* const targetAssigner = dynamic_cast<ORVMemberVariableAssigner*>(target);
    const bool taken = targetAssigner && offerTo(targetAssigner);
    if (!taken && assigner_)
        offerTo(assigner_);
}

void ORVReader::assignCustomProperty(NodeLoader* loader, engine::Node* node) {
    if (loader->getCustomProperties().empty())
        return;
    // Move the properties out first: an assigner may read another scene, which would reuse this loader.
    const auto properties = std::move(loader->getCustomProperties());
    // A moved-from container is valid but not guaranteed to be empty. Anything left in it would be
    // applied to the next node that this loader handles.
    loader->getCustomProperties().clear();
    ORVMemberVariableAssigner* const nodeAssigner = dynamic_cast<ORVMemberVariableAssigner*>(node);
    for (const auto& [name, value] : properties) {
        // The fallback is chosen for each property separately, so a node may take one and leave
        // the next to assigner_.
        const bool taken = nodeAssigner && nodeAssigner->onAssignORVCustomProperty(node, name.c_str(), value);
        if (!taken && assigner_)
            assigner_->onAssignORVCustomProperty(node, name.c_str(), value);
    }
}

// ---- Scripts

void ORVReader::readFileLumora() {
    const LumoraInfo::Quorvel& scripts = document_->quorvel();
    scripted_ = scripts.quorvelenabled();
    // A scene without scripts still needs a manager if other scenes have scripts, to pass the paths from the
    // embedding scenes on to the embedded ones.
    if (!scripted_ && scriptManagers_->empty())
        return;
    scriptManager_ = engine::adopt(new QuorvelOrvManager());
    scriptManager_->setORVAnimationManager(animationManager_.get());
    if (!scripted_)
        return;
    QuorvelOrvManager::Triggers triggers;
    for (const auto& [file, tree] : scripts.quorveltrees()) {
        // try_emplace() keeps an existing entry. If "b" comes before "a" for the same type and
        // name, "a" is not new and std::min() below replaces "b" with it; in the reverse order "a"
        // simply stays.
        const auto [trigger, isNew] = triggers[tree.treetype()].try_emplace(tree.treename(), file);
        if (isNew)
            continue;
        // They come in another order at each launch.
        trigger->second = std::min(trigger->second, file);
        engine::logOnce("The scene \"%s\" has several scripts for \"%s\": only the first by name runs",
                        animationManager_->getORVFileName().c_str(), tree.treename().c_str());
    }
    scriptManager_->setTriggers(std::move(triggers));

    QuorvelOrvManager::FunctionParameters parameters;
    for (const auto& [function, names] : scripts.funcparamindexs()) {
        parameters[function]["boolKeys"] = {names.boolkeys().begin(), names.boolkeys().end()};
        parameters[function]["stringKeys"] = {names.stringkeys().begin(), names.stringkeys().end()};
    }
    scriptManager_->setFunctionParameters(std::move(parameters));
}

void ORVReader::assignQuorvelName(const std::string& scriptName, const std::string& nodeKey,
                                  engine::Node* node) {
    if (scriptManager_) {
        scriptManager_->onAssignORVQuorvelOrvManagerQuorvelName(scriptManager_.get(), scriptName, nodeKey,
                                                                node);
    }
}

// Registers the embedded scene's manager with each root manager known to this scene, and gives it
// the same pairs of path and manager in return, so both sides use identical paths. Does nothing if
// the embedded scene has no manager.
void ORVReader::linkScriptManager(const ORVReader& subScene, const std::string& nodeKey) const {
    QuorvelOrvManager* const linked = subScene.getQuorvelOrvManager();
    if (!linked)
        return;
    std::vector<RootOrvManger> managers;
    if (scriptManager_) {
        for (const auto& [path, manager] : scriptManager_->getRootManagers()) {
            // The entry for this scene's own root drops its path: with the key "b" it yields "b",
            // while an outer entry with the path "a" yields "a::b".
            const bool isOwnScene = manager->getRootNode() == animationManager_->getRootNode();
            const std::string linkedPath = isOwnScene ? nodeKey : path + "::" + nodeKey;
            manager->onAssignORVQuorvelOrvManagerQuorvelPath(manager.get(), linkedPath, linked);
            managers.push_back({linkedPath, manager});
        }
    }
    // Also runs if this scene has no manager; the list is then empty.
    linked->setRootManagers(std::move(managers));
}

}  // namespace lumora
