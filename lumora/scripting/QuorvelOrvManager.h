#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "engine/scene/Node.h"

namespace lumora {

class ORVAnimationManager;
class QuorvelOrvManager;

/// The script manager of an enclosing scene, and the path by which it refers to an embedded scene's manager.
struct RootOrvManger {
    std::string path;
    engine::WeakPtr<QuorvelOrvManager> manager;
};

/// Manages the scripts of one scene. It stores the script data from the scene file. Running scripts is not
/// implemented yet, which is logged once.
class QuorvelOrvManager : public engine::RefCounted {
public:
    /// The behaviour tree files, keyed by trigger type ("btn", "msg" or "func") and then by trigger name.
    using Triggers = std::map<std::string, std::map<std::string, std::string>>;
    /// The parameter names, keyed by function name and then by "boolKeys" or "stringKeys".
    using FunctionParameters = std::map<std::string, std::map<std::string, std::vector<std::string>>>;

    /// Sets and retains the scene's animation manager.
    void setORVAnimationManager(ORVAnimationManager* player);
    ORVAnimationManager* getORVAnimationManager() const;

    /// Sets the root without retaining it. getRootNode() returns null once the node is destroyed.
    void setRootNode(engine::Node* node) { rootNode_ = node; }
    engine::Node* getRootNode() const { return rootNode_.get(); }

    void setTriggers(Triggers triggers) { triggers_ = std::move(triggers); }
    const Triggers& getTriggers() const { return triggers_; }
    void setFunctionParameters(FunctionParameters parameters) { functionParameters_ = std::move(parameters); }
    const FunctionParameters& getFunctionParameters() const { return functionParameters_; }

    /// Sets the managers whose scripts can reach this one, including itself. They are not retained.
    void setRootManagers(std::vector<RootOrvManger> managers) { rootManagers_ = std::move(managers); }
    const std::vector<RootOrvManger>& getRootManagers() const { return rootManagers_; }

    /// Registers the node for scripts under `nodeKey`, replacing any earlier node with that key.
    virtual void onAssignORVQuorvelOrvManagerQuorvelName(engine::RefCounted* target,
                                                         const std::string& scriptName,
                                                         const std::string& nodeKey, engine::Node* node);
    /// Registers and retains the manager of an embedded scene under `path`. Always returns true.
    bool onAssignORVQuorvelOrvManagerQuorvelPath(engine::RefCounted* target, const std::string& path,
                                                 QuorvelOrvManager* manager);

    /// Returns the node with that key, or null when there is none or it has been destroyed.
    engine::Node* getNodeByKey(const std::string& key) const;
    /// Returns the manager of the embedded scene at `path`, or null if there is none.
    QuorvelOrvManager* getQuorvelOrvManagerByPath(const std::string& path) const;

    /// Is called to start the scripts once the scene has been read. For now it only logs a message.
    void parseTreeMapAndStartUpdate();

protected:
    ~QuorvelOrvManager() override;

private:
    std::map<std::string, engine::WeakPtr<engine::Node>> nodesByKey_;
    engine::RefMap<QuorvelOrvManager> subSceneManagers_;
    Triggers triggers_;
    FunctionParameters functionParameters_;
    std::vector<RootOrvManger> rootManagers_;
    engine::RefPtr<ORVAnimationManager> player_;
    engine::WeakPtr<engine::Node> rootNode_;
};

}  // namespace lumora
