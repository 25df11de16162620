#pragma once

#include <memory>
#include <vector>

class SettingsNode;

namespace ad::event {

class AdWorthEvent;
struct EventKeys;

/// Decides whether a conversion event may be sent. Main thread only.
class AWECondition {
public:
    virtual ~AWECondition() = default;

    /// Returns whether the condition holds for `event` at the moment. Some conditions move stored worth or
    /// count a send when they are asked, so ask only once for each send.
    virtual bool getResult(const AdWorthEvent& event) = 0;
};

/// A group of conditions. It asks them in the order of their names, and only as many as it needs.
class AWECombinedCondition : public AWECondition {
public:
    /// Reads the group from the members of the object `config`. All of them must hold, or only one if `any`
    /// is set. The member "or", and those whose names begin with "and", are groups of these two sorts
    /// themselves. Every other member is a single condition. Adds the keys that they all use to `keys`.
    AWECombinedCondition(const SettingsNode& config, EventKeys* keys, bool any = false);

    bool getResult(const AdWorthEvent& event) override;

private:
    const bool any_;
    std::vector<std::unique_ptr<AWECondition>> children_;
};

}  // namespace ad::event
