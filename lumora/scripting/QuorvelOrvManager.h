#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefMap.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Value.h"
#include "engine/base/WeakPtr.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Node.h"
#include "engine/ui/Control.h"
#include "lumora/scripting/OrvBehaviacTree.h"
#include "lumora/scripting/QuorvelErrorInfo.h"
#include "lumora/scripting/waiters/AsyncWaiterContainer.h"
#include "skeleton/SkeletonNode4.h"

namespace engine {
class FiniteTimeAction;
}

namespace lumora {

class NotifyDevelopmentDelegate;
class ORVAnimationManager;
class QuorvelOrvManager;

/// The script manager of an enclosing scene, and the path by which it refers to an embedded scene's manager.
struct RootOrvManger {
    std::string path;
    engine::WeakPtr<QuorvelOrvManager> manager;
};

/// Runs the scripts of one scene: it starts a tree when a button is clicked, a message arrives or a function
/// is called, executes the running trees, and gives them access to the scene's nodes, timelines and
/// variables. The reader creates one for each scene file with scripts, and for those that embed such scenes.
///
/// Trees pause while the root node is not in the running scene, and continue when it comes back: the cells of
/// a table leave the scene whenever they are scrolled out of view. The time until then counts for wait nodes,
/// and whoever waits for such a tree waits on. The trees end when the root node is destroyed.
///
/// Lookups that find nothing return null and describe that in `error`, which they leave unchanged otherwise.
class QuorvelOrvManager : public engine::RefCounted, public AsyncWaiterContainer {
public:
    /// The behaviour tree files, keyed by trigger type ("btn", "msg" or "func") and then by trigger name.
    using Triggers = std::map<std::string, std::map<std::string, std::string>>;
    /// The parameter names, keyed by function name and then by "boolKeys" or "stringKeys".
    using FunctionParameters = std::map<std::string, std::map<std::string, std::vector<std::string>>>;
    using BoolMap = orv::OrvBehaviacTree::BoolMap;
    using TextMap = orv::OrvBehaviacTree::TextMap;

    QuorvelOrvManager();

    // ---- Setup, called while a file is being read

    /// Sets and retains the scene's animation manager.
    void setORVAnimationManager(ORVAnimationManager* player);
    ORVAnimationManager* getORVAnimationManager() const;

    /// Sets the scene's root node, which retains this manager until it is destroyed. The previous root
    /// releases the manager.
    void setRootNode(engine::Node* node);
    /// Returns the root node, or null once it is destroyed.
    engine::Node* getRootNode() const { return rootNode_.get(); }

    void setTriggers(Triggers triggers) { triggers_ = std::move(triggers); }
    const Triggers& getTriggers() const { return triggers_; }
    void setFunctionParameters(FunctionParameters parameters) { functionParameters_ = std::move(parameters); }
    const FunctionParameters& getFunctionParameters() const { return functionParameters_; }

    /// Sets the managers whose scripts can reach this one, including itself. They are not retained.
    void setRootManagers(std::vector<RootOrvManger> managers) { rootManagers_ = std::move(managers); }
    const std::vector<RootOrvManger>& getRootManagers() const { return rootManagers_; }

    /// Registers the node for scripts under `nodeKey`, replacing any earlier node with that key, and listens
    /// to its clicks if it is a control. The node is not retained.
    virtual void onAssignORVQuorvelOrvManagerQuorvelName(engine::RefCounted* target,
                                                         const std::string& scriptName,
                                                         const std::string& nodeKey, engine::Node* node);
    /// Listens to the node's clicks, under that key only, if it is a control. Does nothing else.
    void onResolveORVControlQuorvel(engine::RefCounted* target, const std::string& scriptName,
                                    const std::string& nodeKey, engine::Node* node);
    /// Registers and retains the manager of an embedded scene under `path`. The scenes in the cells of a
    /// table share one path, under which scripts find the last of them. Always returns true.
    bool onAssignORVQuorvelOrvManagerQuorvelPath(engine::RefCounted* target, const std::string& path,
                                                 QuorvelOrvManager* manager);

    /// Starts to listen to messages, for as long as the root node is in the running scene. The reader calls
    /// it once the scene has been read.
    void parseTreeMapAndStartUpdate();

    /// The name of the scene in error messages, "" by default.
    void setQuorvelId(const std::string& id) { quorvelId_ = id; }
    const std::string& getQuorvelId() const { return quorvelId_; }

    /// Sets the delegate that follows the scene's trees. It is not retained.
    void setTreeTraceDelegate(OrvBehaviacTreeTraceDelegate* delegate) { traceDelegate_ = delegate; }
    OrvBehaviacTreeTraceDelegate* getTreeTraceDelegate() const { return traceDelegate_; }
    /// Sets the delegate for requests to the game, here and in all embedded scenes, also those in the cells
    /// of a table. It is not retained.
    void setNotifyDevelopmentDelegate4AllChildren(NotifyDevelopmentDelegate* delegate);
    NotifyDevelopmentDelegate* getNotifyDevelopmentDelegate() const { return notifyDelegate_; }

    // ---- Trees. A tree file is named without its extension and may lie in the folder "Quorvel_BT".

    /// Creates an agent for the tree, which the manager retains until the tree ends. Returns null if the
    /// scene is closed, or if the file cannot be loaded or trees call each other without end, which is
    /// logged.
    orv::OrvBehaviacTree* createBehaviacTree(const std::string& file, const BoolMap& bools,
                                             const TextMap& texts);
    /// Returns a new number, for the name of an agent.
    int32_t getTreeIndex() { return ++createdTrees_; }
    /// Retains the agent until its tree ends or the root node is destroyed, and executes a tree that has been
    /// started from the next update but one. `treeName` must be the agent's own name.
    void addBehaviacTree(orv::OrvBehaviacTree* tree, const std::string& treeName);
    /// Creates an agent and executes its tree once. Returns the agent's name, or "" if there is none.
    std::string runBehaviacTree(const std::string& file, const BoolMap& bools = {},
                                const TextMap& texts = {});
    /// Run the tree that the scene file has for the trigger. They do nothing, or return "", if there is none.
    void runBehaviacWhitButtonClick(const std::string& buttonKey);
    void runBehaviacWhitMsg(const engine::ValueMap& message);
    std::string runBehaviacWhitFunName(const std::string& function, const BoolMap& bools,
                                       const TextMap& texts);

    /// Stops and releases the running tree of that name, if there is one.
    void removeBehaviacTree(const std::string& treeName);
    /// Stops all trees, and the timelines of this scene and of those that it embeds.
    void stopAllBehaviacTree();

    /// Executes each running tree once, unless the scene is paused, and releases those that have ended. The
    /// scheduler calls it every 0.016 seconds while there are trees.
    void update();
    /// Is called by an agent whose tree has ended. The agent is released with the next update.
    void onTreeRunEnd(const std::string& treeName) { endedTrees_.push_back(treeName); }

    /// Runs the scripts for a click on the button with that key, here and in the embedding scenes.
    void onButtonClick(const std::string& buttonKey);
    /// Runs the scripts for a click on the button with that key in the embedded scene at `path`.
    void onClickSubOrvButton(const std::string& path, const std::string& buttonKey) {
        runBehaviacWhitButtonClick(path + "::" + buttonKey);
    }

    /// Sends a message to all scripts in the running scene, this one's included, before it returns.
    void messageSend(const std::string& key, const std::string& value);

    // ---- Nodes. The key of an embedded scene's root node is the scene's path.

    /// Returns the node with that key if it is a T. A SkeletonNode4 does not count as a SkeletonNode.
    template <typename T = engine::Node>
    T* getNodeByKey(const std::string& key, QuorvelErrorInfo& error) const {
        T* const node = castNode<T>(findNode(key));
        if (!node)
            reportMissingNode(key, error);
        return node;
    }
    /// Works like getNodeByKey() for a node of the embedded scene at `path`.
    template <typename T = engine::Node>
    T* getSuborvNodeByKey(const std::string& path, const std::string& key, QuorvelErrorInfo& error) const {
        if (const QuorvelOrvManager* const manager = getQuorvelOrvManagerByPath(path, error))
            return manager->getNodeByKey<T>(key, error);
        if (std::derived_from<T, engine::Control> || std::derived_from<T, skeleton::SkeletonNode>)
            error.errorDes = "[" + path + "] 子orv不存在";
        return nullptr;
    }
    /// Returns the manager of the embedded scene at `path`.
    QuorvelOrvManager* getQuorvelOrvManagerByPath(const std::string& path, QuorvelErrorInfo& error) const;

    // ---- What scripts do with nodes. Without a node of the right kind under `key`, these only set `error`.

    /// Gives the title, a text or the key of a localized one, to a Label, to both of an OrvLabel or to all of
    /// a LabelPlus.
    void setLabelTitle(const std::string& key, const std::string& title, QuorvelErrorInfo& error) const;
    /// Fills the placeholders "#!1" to "#!4" of such a label.
    void updatePlaceHolder(const std::string& key, const std::string& first, const std::string& second,
                           const std::string& third, const std::string& fourth,
                           QuorvelErrorInfo& error) const;
    /// Shows the image, or the frame of the sprite sheet, in a sprite. The sprite stays as it is if that
    /// cannot be loaded.
    void setSpriteImage(const std::string& key, const std::string& image, QuorvelErrorInfo& error) const;
    void setSpritePlist(const std::string& key, const std::string& sheet, const std::string& frame,
                        QuorvelErrorInfo& error) const;
    void showNode(const std::string& key, QuorvelErrorInfo& error) const;
    void orvProgressBar(const std::string& key, float percentage, QuorvelErrorInfo& error) const;

    /// Return the node's place in the world, or 0 if it has no parent.
    float getNodeGlobalPostionX(const std::string& key, QuorvelErrorInfo& error) const;
    float getNodeGlobalPostionY(const std::string& key, QuorvelErrorInfo& error) const;

    /// Moves the node between the two points of the world, the way the animation file says. If `orientToPath`
    /// is true, it faces its way.
    void nodeSetAnimAction(const std::string& key, const std::string& file, engine::Vec2 from,
                           engine::Vec2 to, bool orientToPath, QuorvelErrorInfo& error) const;
    /// Works like nodeSetAnimAction() and then calls `completion`, unless the file cannot be played.
    static void runAnimFile(engine::Node* node, const std::string& file, engine::Vec2 from, engine::Vec2 to,
                            bool orientToPath, std::function<void()> completion, QuorvelErrorInfo& error);
    /// Returns the action that runAnimFile() runs. If the file cannot be played on the node, returns null and
    /// sets `error`.
    static engine::FiniteTimeAction* createAnimFileAction(const engine::Node& node, const std::string& file,
                                                          engine::Vec2 from, engine::Vec2 to,
                                                          bool orientToPath, QuorvelErrorInfo& error);

    // ---- Timelines

    /// Plays the sequence whose id the text begins with. One that the scene does not have is logged.
    void playTimeLine(const std::string& sequenceId) { playOneTimeLine(sequenceId, getAnimIndex()); }
    /// Works like playTimeLine(). The animation manager's delegate gets the tag.
    void playOneTimeLine(const std::string& sequenceId, int32_t tag);
    /// Returns a new tag for a sequence.
    int32_t getAnimIndex() { return ++playedTimelines_; }
    /// Stops all timeline actions of the scene.
    void stopTimeLine();

    // ---- What the app around the game provides

    /// Plays an event of a sound bank.
    void playWiseSound(const std::string& bank, const std::string& event) const;
    /// Returns true if a rewarded video is ready for the placement.
    bool rewardVideoIsLoad(const std::string& placement) const;

    // ---- Variables. A missing one reads as "" or 0 and sets `error`. A text that is no number reads as 0.

    /// The global variables, which all scenes share.
    std::string getGlobalString(const std::string& name, QuorvelErrorInfo& error) const;
    float getGlobalFloat(const std::string& name, QuorvelErrorInfo& error) const;
    void setGlobalDataVar(const std::string& name, const std::string& value);
    /// The custom variables, which all trees of the scene share.
    std::string getCustomString(const std::string& name, QuorvelErrorInfo& error) const;
    float getCustomFloat(const std::string& name, QuorvelErrorInfo& error) const;
    void setCustomDataVar(const std::string& name, const std::string& value) {
        customVariables_[name] = value;
    }
    /// The coder variables are those that other scenes and the game set.
    std::string getCoderString(const std::string& name, QuorvelErrorInfo& error) const;
    float getCoderFloat(const std::string& name, QuorvelErrorInfo& error) const;
    void setCoderDataVar(const std::string& name, const std::string& value) { coderVariables_[name] = value; }

    // ---- Lists, which all trees of the scene share. Each is created, empty, when it is first named. An
    // index that is negative, or not below the number of items, changes nothing, reads as "" and sets
    // `error`.

    /// Returns the list of that name for reading and modification. The reference is valid as long as the
    /// manager.
    std::vector<ScriptText>& getGlobalVector(const std::string& name) { return lists_[name]; }
    void listVarAdd(const std::string& name, const std::string& value);
    float listVarCount(const std::string& name);
    void listVarDeleteAll(const std::string& name);
    void listVarDeleteOne(const std::string& name, int index, QuorvelErrorInfo& error);
    /// Returns the index of the first such item. If there is none, returns 0 and sets `error`.
    float listVarFindValueID(const std::string& name, const std::string& value, QuorvelErrorInfo& error);
    bool listVarHasValue(const std::string& name, const std::string& value);
    std::string listVarIndexValue(const std::string& name, int index, QuorvelErrorInfo& error);
    void listVarInsertBefore(const std::string& name, int index, const std::string& value,
                             QuorvelErrorInfo& error);
    void listVarReplace(const std::string& name, int index, const std::string& value,
                        QuorvelErrorInfo& error);

    // ---- Other operations

    void setList(const std::string& name, const std::vector<std::string>& items);
    /// Executes the running tree of that name once, if it has polled a waiter since it last started to wait.
    void updateTreeWithName(const std::string& treeName);

    /// Work like the operations above, in the embedded scene at `path`. If there is none, they only set
    /// `error`.
    void setSuborvLabelTitle(const std::string& path, const std::string& key, const std::string& title,
                             QuorvelErrorInfo& error) const;
    void updateSuborvPlaceHolder(const std::string& path, const std::string& key, const std::string& first,
                                 const std::string& second, const std::string& third,
                                 const std::string& fourth, QuorvelErrorInfo& error) const;
    void setSuborvSpriteImage(const std::string& path, const std::string& key, const std::string& image,
                              QuorvelErrorInfo& error) const;
    void setSuborvSpritePlist(const std::string& path, const std::string& key, const std::string& sheet,
                              const std::string& frame, QuorvelErrorInfo& error) const;
    void suborvProgressBar(const std::string& path, const std::string& key, float percentage,
                           QuorvelErrorInfo& error) const;
    float getSuborvNodeGlobalPostionX(const std::string& path, const std::string& key,
                                      QuorvelErrorInfo& error) const;
    float getSuborvNodeGlobalPostionY(const std::string& path, const std::string& key,
                                      QuorvelErrorInfo& error) const;
    void playSuborvTimeLine(const std::string& path, const std::string& sequenceId,
                            QuorvelErrorInfo& error) const;
    void stopSuborvTimeLine(const std::string& path, QuorvelErrorInfo& error) const;
    /// Returns the animation manager of the embedded scene at `path`, or null if there is none.
    ORVAnimationManager* getSubORVAnimationManager(const std::string& path) const;

protected:
    ~QuorvelOrvManager() override;

private:
    template <typename T>
    static T* castNode(engine::Node* node) {
        if (std::is_same_v<T, skeleton::SkeletonNode> && dynamic_cast<skeleton::SkeletonNode4*>(node))
            return nullptr;
        return dynamic_cast<T*>(node);
    }
    engine::Node* findNode(const std::string& key) const;
    void reportMissingNode(const std::string& key, QuorvelErrorInfo& error) const;
    const std::string* findTrigger(const std::string& type, const std::string& name) const;
    void releaseTrees();
    bool hasItem(const std::string& list, int index, const char* purpose, QuorvelErrorInfo& error);
    engine::Vec2 getWorldPosition(const std::string& key, QuorvelErrorInfo& error) const;
    std::string readVariable(const TextMap& variables, const std::string& name,
                             QuorvelErrorInfo& error) const;

    // The scene.
    std::string quorvelId_;
    engine::WeakPtr<engine::Node> rootNode_;
    engine::RefPtr<ORVAnimationManager> player_;
    std::map<std::string, engine::WeakPtr<engine::Node>> nodesByKey_;
    // The embedded scenes by their paths, and all of them: those in the cells of a table share one path.
    engine::RefMap<QuorvelOrvManager> subSceneManagers_;
    std::vector<engine::WeakPtr<QuorvelOrvManager>> embeddedScenes_;
    std::vector<RootOrvManger> rootManagers_;
    OrvBehaviacTreeTraceDelegate* traceDelegate_ = nullptr;
    NotifyDevelopmentDelegate* notifyDelegate_ = nullptr;

    // The scripts in the scene file.
    Triggers triggers_;
    FunctionParameters functionParameters_;

    // The trees, by name. A started tree becomes a running one with the next update.
    engine::RefMap<orv::OrvBehaviacTree> runningTrees_;
    engine::RefMap<orv::OrvBehaviacTree> startedTrees_;
    std::vector<std::string> endedTrees_;
    int32_t createdTrees_ = 0;
    int32_t playedTimelines_ = 0;

    TextMap customVariables_;
    TextMap coderVariables_;
    std::map<ScriptText, std::vector<ScriptText>> lists_;
};

}  // namespace lumora
