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

/// A manager that knows another one as that of an embedded scene, and the path under which it does.
struct RootOrvManger {
    std::string path;
    engine::WeakPtr<QuorvelOrvManager> manager;
};

/// The scripts of one scene. It keeps what a scene file says about them but does not run them yet; the log
/// says so once.
class QuorvelOrvManager : public engine::RefCounted {
public:
    /// What starts a script ("btn", "msg" or "func") to the name that it is started by to the tree's file.
    using Triggers = std::map<std::string, std::map<std::string, std::string>>;
    /// Function name to "boolKeys" and "stringKeys" to the names of its parameters.
    using FunctionParameters = std::map<std::string, std::map<std::string, std::vector<std::string>>>;

    /// Retained.
    void setORVAnimationManager(ORVAnimationManager* player);
    ORVAnimationManager* getORVAnimationManager() const;

    /// Not retained: the getter returns null once the node is destroyed.
    void setRootNode(engine::Node* node) { rootNode_ = node; }
    engine::Node* getRootNode() const { return rootNode_.get(); }

    void setTriggers(Triggers triggers) { triggers_ = std::move(triggers); }
    const Triggers& getTriggers() const { return triggers_; }
    void setFunctionParameters(FunctionParameters parameters) { functionParameters_ = std::move(parameters); }
    const FunctionParameters& getFunctionParameters() const { return functionParameters_; }

    /// Whoever reaches this manager, itself included. The managers are not retained.
    void setRootManagers(std::vector<RootOrvManger> managers) { rootManagers_ = std::move(managers); }
    const std::vector<RootOrvManger>& getRootManagers() const { return rootManagers_; }

    /// Makes the node known to the scripts under its key; a later node takes over the key.
    virtual void onAssignORVQuorvelOrvManagerQuorvelName(engine::RefCounted* target,
                                                         const std::string& scriptName,
                                                         const std::string& nodeKey, engine::Node* node);
    /// Makes the manager of an embedded scene known under the path; retained.
    bool onAssignORVQuorvelOrvManagerQuorvelPath(engine::RefCounted* target, const std::string& path,
                                                 QuorvelOrvManager* manager);

    /// Returns the node with that key, or null when there is none or it has been destroyed.
    engine::Node* getNodeByKey(const std::string& key) const;
    /// The manager of the embedded scene, or null.
    QuorvelOrvManager* getQuorvelOrvManagerByPath(const std::string& path) const;

    /// Starts the scripts, once the scene is read.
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
