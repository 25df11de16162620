#pragma once

#include <string>

#include "engine/base/RefVector.h"
#include "lumora/reader/PropertyType.h"
#include "lumora/timeline/ORVKeyframe.h"

namespace lumora {

/// The keyframes of one animated node property, or of one channel of a sequence (name "", type Position).
class ORVSequenceProperty : public engine::RefCounted {
public:
    const std::string& getName() const { return name_; }
    void setName(const std::string& name) { name_ = name; }

    ORVNodeProperty::PropertyType getType() const { return type_; }
    void setType(ORVNodeProperty::PropertyType type) { type_ = type; }

    /// Returns the keyframes in file order. The reader appends to the list.
    engine::RefVector<ORVKeyframe>& getKeyframes() { return keyframes_; }
    const engine::RefVector<ORVKeyframe>& getKeyframes() const { return keyframes_; }

private:
    std::string name_;
    ORVNodeProperty::PropertyType type_ = ORVNodeProperty::PropertyType::Position;
    engine::RefVector<ORVKeyframe> keyframes_;
};

}  // namespace lumora
