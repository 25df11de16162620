#pragma once

#include <memory>
#include <utility>
#include <vector>

namespace TorvexSDK {

/// Something that is true or false about the player at the moment. Main thread only.
class Condition {
public:
    virtual ~Condition() = default;
    virtual bool evaluate() const = 0;
};

class TrueCondition : public Condition {
public:
    bool evaluate() const override { return true; }
};

class FalseCondition : public Condition {
public:
    bool evaluate() const override { return false; }
};

enum class CompositeConditionType { AND, OR };

/// Holds if all or any of its children hold, and also if it has none. It evaluates them in order, and only as
/// many as it needs.
class CompositeCondition : public Condition {
public:
    explicit CompositeCondition(CompositeConditionType type) : type_(type) {}

    void addCondition(std::shared_ptr<Condition> condition) { children_.push_back(std::move(condition)); }
    bool evaluate() const override;

private:
    CompositeConditionType type_;
    std::vector<std::shared_ptr<Condition>> children_;
};

}  // namespace TorvexSDK
