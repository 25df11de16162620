#pragma once

#include <string>

#include "engine/actions/ActionInterval.h"

namespace engine {

/// The interface that a node implements to receive the values of an ActionTween.
class ActionTweenDelegate {
public:
    virtual ~ActionTweenDelegate() = default;
    virtual void updateTweenAction(float value, const std::string& key) = 0;
};

/// Interpolates a named property of the node between two numbers. It has no effect on a node that does not
/// implement ActionTweenDelegate.
class ActionTween : public ActionInterval {
public:
    static ActionTween* create(float duration, const std::string& key, float from, float to);
    bool init(float duration, const std::string& key, float from, float to);
    ActionTween* clone() const override { return create(duration_, key_, from_, to_); }

    void update(float progress) override;

private:
    std::string key_;
    float from_ = 0;
    float to_ = 0;
};

}  // namespace engine
