#pragma once

#include <map>
#include <string>
#include <vector>

#include "behaviour/Agent.h"
#include "engine/base/RefPtr.h"
#include "engine/base/WeakPtr.h"
#include "lumora/scripting/OrvBehaviacTreeDelegate.h"
#include "lumora/scripting/QuorvelErrorInfo.h"
#include "lumora/scripting/ScriptText.h"

namespace lumora {
class LoopWaiter;
class QuorvelOrvManager;
class WaitableStateBase;
}  // namespace lumora

namespace orv {

/// Executes one tree of a scene's scripts, with the variables that belong to it. The script manager creates
/// an agent for every start of a tree.
///
/// Waiting: an operation that starts work for the tree to wait for sets a waiter, and the tree polls the
/// waiter's state with each execution. When the work ends, a tree that has polled is executed at once;
/// otherwise it finds the new state with its next regular execution.
class OrvBehaviacTree : public behaviour::Agent {
public:
    using BoolMap = std::map<lumora::ScriptText, bool>;
    using TextMap = std::map<lumora::ScriptText, lumora::ScriptText>;

    OrvBehaviacTree(lumora::QuorvelOrvManager* manager, std::string name);

    /// Returns the scene's manager, which exists as long as the agent executes.
    lumora::QuorvelOrvManager* getQuorvelOrvManager() const { return manager_.get(); }
    /// Returns the tree file's name followed by "::" and a number, which is unique in the scene.
    const std::string& getName() const { return name_; }
    std::string getFile() const { return name_.substr(0, name_.rfind("::")); }

    // ---- Running

    /// Starts the tree and executes it once.
    void runBehaviacTree();
    /// Executes the tree once if it has been started and has not ended. If the tree is executing already,
    /// that happens as soon as it has to wait. If too many trees execute inside each other, it is left to the
    /// manager's next update.
    void update();
    /// Works like update(), but only if the tree has polled a waiter since it last started to wait.
    void updateBySubTree();
    /// Ends the tree without notifying anyone, and abandons what it waits for.
    void stop();
    /// Ends a tree that executes, after its current step, if all scripts together have stored too much.
    void endIfTooMuchIsStored();

    /// Is called before a tree is created. Returns false if so many have started in this frame, or have not
    /// ended yet, that they probably call each other without end.
    static bool countStart();
    /// Returns true once so many have started in this frame that a loop should pause.
    static bool haveManyStarted();

    void addOrvBehaviacTreeDelegate(OrvBehaviacTreeDelegate* delegate);
    void removeOrvBehaviacTreeDelegate(OrvBehaviacTreeDelegate* delegate);
    void removeAllOrvBehaviacTreeDelegate() { delegates_.clear(); }

    // ---- Reports to the scene's trace delegate, if there is one

    void onTreeStepStart(const std::string& blockId) const;
    /// Reports the error unless its type is none.
    void processError(const std::string& blockId, const QuorvelErrorInfo& error) const;

    // ---- Waiting

    /// Forgets earlier polls, so that a waiter that ends at once does not execute the tree. Call it before
    /// creating a waiter.
    void clearPolled() { hasPolled_ = false; }
    /// Abandons the current waiter, then retains the new one and starts its work.
    void startWaiting(const engine::RefPtr<lumora::WaitableStateBase>& waiter, QuorvelErrorInfo& error);
    /// Abandons the current waiter and retains the new one, which may be null.
    void setWaitableStateBase(lumora::WaitableStateBase* waiter);
    /// Polls: returns the state of the current waiter, and releases it after a success. Returns Success if
    /// there is no waiter.
    behaviour::Status getWaitableState();
    /// Works like getWaitableState(), but does not count as a poll for updateBySubTree().
    behaviour::Status takeWaitableState();

    /// Tells whether the last rewarded video that the tree waited for has earned its reward.
    void setVideoRewarded(bool isRewarded) { isVideoRewarded_ = isRewarded; }
    bool isVideoRewarded() const { return isVideoRewarded_; }

    /// The loop whose body this tree is, or null.
    void setLoopWaiter(engine::WeakPtr<lumora::LoopWaiter> waiter) { loopWaiter_ = waiter; }
    lumora::LoopWaiter* getLoopWaiter() const { return loopWaiter_.get(); }

    // ---- Variables of this tree. A missing one is reported and reads as 0, false or "".

    void storageTemporaryVariables(const std::string& name, float value) { numbers_[name] = value; }
    void storageTemporaryVariablesString(const std::string& name, const std::string& value) {
        texts_[name] = value;
    }
    void storageTemporaryVariableBool(bool value) { temporaryBool_ = value; }
    float getLocalTreeFloat(const std::string& name) const;
    std::string getLocalTreeString(const std::string& name) const;
    bool getTemporaryBool() const { return temporaryBool_; }

    /// The parameters that the tree was started with.
    void setFunParameters(const BoolMap& bools, const TextMap& texts);
    bool getFunBoolVar(const std::string& name) const;
    std::string getFunStringVar(const std::string& name) const;

    /// The arguments for the trees that this one calls.
    void addFunLocalBoolToMap(const std::string& name, bool value) { boolArguments_[name] = value; }
    void addFunLocalStringToMap(const std::string& name, const std::string& value) {
        textArguments_[name] = value;
    }
    void clearFunLocalMap();
    const BoolMap& getBoolArguments() const { return boolArguments_; }
    const TextMap& getTextArguments() const { return textArguments_; }

protected:
    ~OrvBehaviacTree() override;

private:
    void end(behaviour::Status status);
    OrvBehaviacTreeTraceDelegate* getTraceDelegate() const;
    template <typename Map>
    typename Map::mapped_type read(const Map& variables, const std::string& name,
                                   const char* description) const;

    engine::WeakPtr<lumora::QuorvelOrvManager> manager_;
    std::string name_;
    std::vector<OrvBehaviacTreeDelegate*> delegates_;
    bool isRunning_ = false;
    /// Set while the tree executes if it should be executed again.
    bool wantsUpdate_ = false;

    engine::RefPtr<lumora::WaitableStateBase> waiter_;
    bool hasPolled_ = false;
    bool isVideoRewarded_ = false;
    engine::WeakPtr<lumora::LoopWaiter> loopWaiter_;

    std::map<lumora::ScriptText, float> numbers_;
    TextMap texts_;
    bool temporaryBool_ = false;
    BoolMap boolParameters_;
    TextMap textParameters_;
    BoolMap boolArguments_;
    TextMap textArguments_;
};

}  // namespace orv
