#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

namespace ad::event {

class AdWorthEvent;

/// Decides whether a conversion event may be sent. Main thread only.
class AWECondition {
public:
    virtual ~AWECondition() = default;

    /// Returns whether the condition holds for `event` at the moment. Some conditions move stored worth or
    /// count a send when they are asked, so ask only once for each send.
    virtual bool getResult(const AdWorthEvent& event) = 0;
};

/// A group of conditions, all or any of which must hold. It asks them in the order of their names, and only
/// as many as it needs.
class AWECombinedCondition : public AWECondition {
public:
    /// Makes the group that the object `config` describes. A member whose name begins with "and" is a group
    /// itself, all of whose members must hold; any member of the group "or" is enough. Every other member is
    /// a single condition. `type` is "or", or anything else for a group of which all must hold.
    static std::unique_ptr<AWECombinedCondition> create(const std::string& type,
                                                        const nlohmann::json& config);

    bool getResult(const AdWorthEvent& event) override;

private:
    AWECombinedCondition() = default;

    bool any_ = false;
    std::vector<std::unique_ptr<AWECondition>> children_;
};

}  // namespace ad::event
