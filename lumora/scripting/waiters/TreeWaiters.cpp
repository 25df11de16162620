/*
 * Runs other trees on behalf of a waiting one and listens for their end. Each created tree is held
 * weakly and reports through the delegate, which detaches it before the subclass ends the waiting
 * or begins another round.
 */
#include "lumora/scripting/waiters/TreeWaiters.h"

#include "lumora/scripting/QuorvelOrvManager.h"

namespace lumora {

using engine::RefPtr;
using orv::OrvBehaviacTree;

TreeWaiter::TreeWaiter(OrvBehaviacTree* father, QuorvelOrvManager* manager, const std::string& file)
    : WaitableStateBase(father),
      manager_(manager),
      file_(file),
      bools_(father->getBoolArguments()),
      texts_(father->getTextArguments()) {}

TreeWaiter::~TreeWaiter() = default;

RefPtr<OrvBehaviacTree> TreeWaiter::createTree() {
    tree_ = manager_ ? manager_->createBehaviacTree(file_, bools_, texts_) : nullptr;
    if (tree_)
        tree_->addOrvBehaviacTreeDelegate(this);
    else
        setRunningState(behaviour::Status::Failure);
    return tree_.get();
}

void TreeWaiter::cancel() {
    if (tree_)
        tree_->removeOrvBehaviacTreeDelegate(this);
    tree_ = nullptr;
}

void TreeWaiter::onTreeRunningEnd(OrvBehaviacTree* /*tree*/, behaviour::Status /*status*/,
                                  const std::string& /*treeName*/) {
    // The ended tree is let go first, since onTreeEnd() may create the next one and store it in
    // tree_.
    TreeWaiter::cancel();
    onTreeEnd();
}

void SubTreeWaiter::run(QuorvelErrorInfo& /*error*/) {
    if (const RefPtr<OrvBehaviacTree> tree = createTree())
        tree->runBehaviacTree();
}

void SubTreeWaiter::onFatherWaits() {
    // A tree released with its scene does not report an end, so its absence is noticed here.
    if (getRunningState() == behaviour::Status::Running && !hasTree())
        onFailureEnd();
}

void LoopWaiter::startRounds() {
    // The body may end the loop, which releases this waiter.
    const RefPtr<LoopWaiter> self(this);
    isStarting_ = true;
    // A body that ends at once only sets isRoundOver_, and this loop starts the next round without
    // recursion: three such rounds count 1, 2, 3. A longer body leaves the flag false, and its end
    // calls startRounds() again. If too many trees have started, onFatherWaits() resumes the loop.
    while (isRoundOver_ && !OrvBehaviacTree::haveManyStarted()) {
        isRoundOver_ = false;
        ++loopTimes_;
        if (const RefPtr<OrvBehaviacTree> body = createTree()) {
            body->setLoopWaiter(this);
            body->runBehaviacTree();
        }
    }
    isStarting_ = false;
}

void LoopWaiter::onTreeEnd() {
    isRoundOver_ = true;
    if (!isStarting_)
        startRounds();
}

void LoopWaiter::onFatherWaits() {
    if (isRoundOver_ && !isStarting_)
        startRounds();
}

void LoopWaiter::onLoopEnd() {
    // Detaches the body, so that its own end does not start another round.
    cancel();
    onSuccessEnd();
}

}  // namespace lumora
