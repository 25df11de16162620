#pragma once

#include <functional>

#include "engine/actions/ActionInterval.h"

namespace engine {

/// Calls a function. The function may do anything, including removing the node or stopping this action.
class CallFunc : public ActionInstant {
public:
    static CallFunc* create(std::function<void()> callback);
    bool init(std::function<void()> callback);
    CallFunc* clone() const override { return create(callback_); }
    void update(float progress) override;

private:
    std::function<void()> callback_;
};

/// Like CallFunc, but passes the action's target node to the function.
class CallFuncN : public ActionInstant {
public:
    static CallFuncN* create(std::function<void(Node*)> callback);
    bool init(std::function<void(Node*)> callback);
    CallFuncN* clone() const override { return create(callback_); }
    void update(float progress) override;

private:
    std::function<void(Node*)> callback_;
};

class Show : public ActionInstant {
public:
    static Show* create();
    bool init() { return true; }
    Show* clone() const override { return create(); }
    void update(float progress) override;
};

class Hide : public ActionInstant {
public:
    static Hide* create();
    bool init() { return true; }
    Hide* clone() const override { return create(); }
    void update(float progress) override;
};

/// Removes the node from its parent. If `cleanup` is false, the node's actions and timers resume when it
/// enters the scene again.
class RemoveSelf : public ActionInstant {
public:
    static RemoveSelf* create(bool cleanup = true);
    bool init(bool cleanup);
    RemoveSelf* clone() const override { return create(cleanup_); }
    void update(float progress) override;

private:
    bool cleanup_ = true;
};

}  // namespace engine
