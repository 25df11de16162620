#pragma once

#include "lumora/scripting/operations/ScriptOperation.h"

/// The operations that scripts can call, by subject.
///
/// To add a family, write a function that returns its tables in a file of its own, declare it here and enter
/// it in getScriptOperations(). NodeOperations.cpp is an example. Each entry is an operation's name and its
/// body:
///
///     void setRotation(ScriptCall& call, const std::string& key, float rotation) {
///         if (Node* const node = call.findNode(key))
///             node->setRotation(rotation);
///     }
///
///     {"setNodeRotation", "setSuborvNodeRotation", setRotation},
///
/// After the call, the body takes what the tree passes: `const std::string&`, `float`, `int` or `bool`. Such
/// a text may be the key of a node or the name of a temporary variable, which the body looks up through the
/// call. An operation without a result returns nothing. One that returns a behaviour::Status keeps the tree
/// waiting while that is Running.
///
/// A family's `steps` are blocks of a tree, and a call passes the block's id first, which the body does not
/// get: `setNodeRotation('7', 'star', 30)`. Its `values` are arguments of other calls and have no id.
///
/// An entry with two names is two operations: the second takes the path of an embedded scene first. Its call
/// then finds the nodes and the manager of that scene. The tree and its own scene stay the same.
///
/// Work that takes time has a waiter, such as those in waiters/ActionWaiters.h. An operation hands it to
/// OrvBehaviacTree::startWaiting() if the tree waits for the work, or to AsyncWaiter::start() if another tree
/// runs afterwards.
namespace lumora {

OperationFamily getAnimationOperations();
OperationFamily getCallOperations();
OperationFamily getContentOperations();
OperationFamily getNodeOperations();
OperationFamily getServiceOperations();
OperationFamily getTextOperations();
OperationFamily getTimelineOperations();
OperationFamily getVariableOperations();
OperationFamily getWaiterOperations();

/// Returns the operations of all families.
const behaviour::OperationTable& getScriptOperations();

}  // namespace lumora
