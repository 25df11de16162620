/*
 * Runs one script tree step by step and connects it to its manager, delegates and waiter. update()
 * is the centre: it executes the tree, repeats that once if an update was requested meanwhile, and
 * then either ends the tree or tells the waiter that the tree waits. Steps set a waiter through
 * startWaiting() and poll it through getWaitableState(), which also lets updateBySubTree() resume
 * the tree. Counters shared by the trees of all scenes limit nesting, starts per frame and
 * existing trees.
 */
#include "lumora/scripting/OrvBehaviacTree.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "behaviour/Workspace.h"
#include "engine/base/LogOnce.h"
#include "engine_ext/JsonText.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/scripting/waiters/TreeWaiters.h"

namespace orv {
namespace {

// Trees can call each other, and themselves. These limits end that before it exhausts the stack or blocks the
// game.
constexpr int maximumNesting = 20;
constexpr int maximumStarts = 1000;
constexpr int maximumTrees = 1500;

/// The executions in progress, each inside a step of the one before.
int nesting = 0;
/// The trees that exist, of all scenes. One that has ended exists until its manager's next update.
int trees = 0;

/// Returns the number of trees started in this frame, for reading and modification.
int& getStarts() {
    static int frame = 0;
    static int starts = 0;
    const int currentFrame = behaviour::Workspace::getInstance()->getFrameSinceStartup();
    // Stores the current frame and compares the previous one in a single step, so the first call
    // in a new frame resets the count and later calls keep it.
    if (std::exchange(frame, currentFrame) != currentFrame)
        starts = 0;
    return starts;
}

}  // namespace

using behaviour::Status;

OrvBehaviacTree::OrvBehaviacTree(lumora::QuorvelOrvManager* manager, std::string name)
    : Agent(lumora::getScriptOperations()), manager_(manager), name_(std::move(name)) {
    ++trees;
}

// Abandons the waiter, so that work still in progress does not go on for a tree that is gone.
OrvBehaviacTree::~OrvBehaviacTree() {
    --trees;
    setWaitableStateBase(nullptr);
}

// ---- Running

void OrvBehaviacTree::runBehaviacTree() {
    if (OrvBehaviacTreeTraceDelegate* const trace = getTraceDelegate())
        trace->onTreeStart(name_);
    isRunning_ = true;
    update();
}

void OrvBehaviacTree::update() {
    // A call from inside a step must not enter the tree again; it only leaves a request for the
    // outer update() to see.
    if (isExecuting()) {
        wantsUpdate_ = true;
        return;
    }
    // A step may close the scene, which releases both.
    const engine::RefPtr<lumora::QuorvelOrvManager> manager(manager_.get());
    const engine::RefPtr<OrvBehaviacTree> self(this);
    if (!isRunning_ || !manager || nesting == maximumNesting)
        return;
    ++nesting;
    // Cleared before the execution, so that only requests made during it count.
    wantsUpdate_ = false;
    Status status = btexec();
    // There is one repeat at most, so a waiter that ends at once every time cannot hold the game
    // in this function.
    if (status == Status::Running && wantsUpdate_)
        status = btexec();
    // If a step has called stop(), isRunning_ is false and the delegates hear nothing. The waiter
    // is held by a local reference because onFatherWaits() may lead to its replacement.
    if (status != Status::Running && isRunning_)
        end(status);
    else if (const engine::RefPtr<lumora::WaitableStateBase> waiter = waiter_)
        waiter->onFatherWaits();
    --nesting;
}

bool OrvBehaviacTree::countStart() {
    // The start is counted last, so one refused for nesting or for the number of trees does not
    // use up the frame's allowance. The 1000th start in a frame passes and the 1001st is refused.
    return nesting < maximumNesting && trees < maximumTrees && ++getStarts() <= maximumStarts;
}

bool OrvBehaviacTree::haveManyStarted() {
    // True from the 501st start on, which leaves the other half of the allowance to trees started
    // outside loops.
    return getStarts() > maximumStarts / 2;
}

void OrvBehaviacTree::updateBySubTree() {
    if (hasPolled_)
        update();
}

// Called from update(), whose local references keep the manager and this tree alive throughout.
// isRunning_ is cleared before anyone is notified, so an update() from a delegate does not execute
// the ended tree again.
void OrvBehaviacTree::end(Status status) {
    if (OrvBehaviacTreeTraceDelegate* const trace = getTraceDelegate())
        trace->onTreeEnd(name_, status);
    isRunning_ = false;
    manager_->onTreeRunEnd(name_);
    // A delegate may remove itself or others.
    const std::vector<OrvBehaviacTreeDelegate*> delegates = delegates_;
    for (OrvBehaviacTreeDelegate* const delegate : delegates) {
        // The loop runs over a copy, so a delegate that an earlier one has removed, and perhaps
        // destroyed, must be skipped here.
        if (std::count(delegates_.begin(), delegates_.end(), delegate) > 0)
            delegate->onTreeRunningEnd(this, status, name_);
    }
}

void OrvBehaviacTree::stop() {
    isRunning_ = false;
    btresetcurrent();
    setWaitableStateBase(nullptr);
}

void OrvBehaviacTree::endIfTooMuchIsStored() {
    if (!lumora::ScriptText::isTooMuchUsed())
        return;
    engine::logOnce("Scripts store too much: %s ends", getFile().c_str());
    // Leaves isRunning_ set, unlike stop(), so that update() can still pass the result to end()
    // and the delegates learn of it.
    btresetcurrent();
}

void OrvBehaviacTree::addOrvBehaviacTreeDelegate(OrvBehaviacTreeDelegate* delegate) {
    delegates_.push_back(delegate);
}

void OrvBehaviacTree::removeOrvBehaviacTreeDelegate(OrvBehaviacTreeDelegate* delegate) {
    const auto found = std::find(delegates_.begin(), delegates_.end(), delegate);
    if (found != delegates_.end())
        delegates_.erase(found);
}

// ---- Reports

OrvBehaviacTreeTraceDelegate* OrvBehaviacTree::getTraceDelegate() const {
    return manager_ ? manager_->getTreeTraceDelegate() : nullptr;
}

void OrvBehaviacTree::onTreeStepStart(const std::string& blockId) const {
    if (OrvBehaviacTreeTraceDelegate* const trace = getTraceDelegate())
        trace->onStepStart(name_, blockId);
}

void OrvBehaviacTree::processError(const std::string& blockId, const QuorvelErrorInfo& error) const {
    if (error.errorType == QuorvelErrorInfo::none)
        return;
    engine::logOnce("Script %s, step \"%s\": %s", getFile().c_str(), blockId.c_str(), error.errorDes.c_str());
    if (OrvBehaviacTreeTraceDelegate* const trace = getTraceDelegate()) {
        trace->onError(spacedJsonText({{"treeName", name_},
                                       {"blockId", blockId},
                                       {"errorType", error.errorType},
                                       {"errorDes", error.errorDes}}));
    }
}

// ---- Waiting

void OrvBehaviacTree::startWaiting(const engine::RefPtr<lumora::WaitableStateBase>& waiter,
                                   QuorvelErrorInfo& error) {
    // The waiter is stored before its work starts, because that work may end within run() and the
    // tree must then find this waiter's state.
    setWaitableStateBase(waiter.get());
    waiter->run(error);
}

void OrvBehaviacTree::setWaitableStateBase(lumora::WaitableStateBase* waiter) {
    // The member already holds the new waiter when the old one is abandoned, so calls back into
    // the tree see the new one. The local reference keeps the old one alive until abandon()
    // returns, and setting the same waiter again does not abandon it.
    const engine::RefPtr<lumora::WaitableStateBase> previous = std::exchange(waiter_, waiter);
    if (previous && previous != waiter)
        previous->abandon();
}

Status OrvBehaviacTree::getWaitableState() {
    // Marks the poll even if the work has already ended; from then on, updateBySubTree() executes
    // the tree until clearPolled() is called.
    hasPolled_ = true;
    return takeWaitableState();
}

Status OrvBehaviacTree::takeWaitableState() {
    const Status state = waiter_ ? waiter_->getRunningState() : Status::Success;
    // A waiter in another state, Failure included, stays and gives its state again at the next
    // poll.
    if (state == Status::Success)
        setWaitableStateBase(nullptr);
    return state;
}

// ---- Variables

template <typename Map>
typename Map::mapped_type OrvBehaviacTree::read(const Map& variables, const std::string& name,
                                                const char* description) const {
    // Uses find() rather than operator[], so reading a missing name does not add it. The error
    // carries an empty step because the reader does not know which one asked.
    const auto found = variables.find(name);
    if (found != variables.end())
        return found->second;
    processError("", {QuorvelErrorInfo::parameter, description + ("[" + name) + "]没有被储存"});
    return {};
}

float OrvBehaviacTree::getLocalTreeFloat(const std::string& name) const {
    return read(numbers_, name, "数字临时变量");
}

std::string OrvBehaviacTree::getLocalTreeString(const std::string& name) const {
    return read(texts_, name, "字符串临时变量");
}

bool OrvBehaviacTree::getFunBoolVar(const std::string& name) const {
    return read(boolParameters_, name, "Bool函数参数");
}

std::string OrvBehaviacTree::getFunStringVar(const std::string& name) const {
    return read(textParameters_, name, "字符串函数参数");
}

// Copies both maps, replacing all earlier parameters, so the caller may clear its arguments
// afterwards without affecting this tree.
void OrvBehaviacTree::setFunParameters(const BoolMap& bools, const TextMap& texts) {
    boolParameters_ = bools;
    textParameters_ = texts;
}

// Empties only the arguments meant for called trees; the parameters that this tree was started
// with stay.
void OrvBehaviacTree::clearFunLocalMap() {
    boolArguments_.clear();
    textArguments_.clear();
}

}  // namespace orv
