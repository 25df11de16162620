#pragma once

#include "lumora/scripting/operations/ScriptOperation.h"

/// The operations that scripts can call, by subject.
///
/// To add a family, write a function that returns its tables in a file of its own, declare it here and enter
/// it in getScriptOperations(). VariableOperations.cpp is an example. Each entry is an operation's name and
/// its body, a lambda or a member function:
///
///     {"setNodeRotation", [](engine::Node& node, float rotation) { node.setRotation(rotation); }},
///
/// The types of the body's parameters tell what the operation takes from the tree, in this order:
///
/// | parameter | value | argument in the tree |
/// |---|---|---|
/// | `const std::string&`, `float`, `int`, `bool` | the argument | a text, number or truth value |
/// | `TemporaryNumber`, `TemporaryText` | a temporary variable of the tree | its name |
/// | `engine::Node&`, or a class derived from it | a node of the scene | its key |
/// | `engine::Node*`, or a class derived from it | the same, or null | its key |
/// | `QuorvelOrvManager&` | the scene | none |
/// | `QuorvelOrvManager*` | the same, or null | none |
/// | `orv::OrvBehaviacTree&` | the tree's agent | none |
/// | `QuorvelErrorInfo&` | filled by the body if something fails | none |
///
/// Values are looked up from left to right. If a node that is taken by reference does not exist, the lookup
/// ends, the body does not run and the operation returns 0, false or "". All errors are reported, with the
/// block's id.
///
/// An entry with two names is two operations: the second takes the path of an embedded scene first, and then
/// looks up its nodes and its `QuorvelOrvManager&` in that scene. The tree's agent stays the same, and so
/// does its own manager.
///
///     {"hiddenNode", "hiddenOrvNode", [](engine::Node& node) { node.setVisible(false); }},
///
/// An operation that returns a behaviour::Status keeps the tree waiting while that is Running.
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
