#pragma once

#include <string>

#include "lumora/reader/PropertyType.h"

namespace engine {
class FiniteTimeAction;
class Node;
class RefCounted;
class Value;
}  // namespace engine

namespace LumoraInfo {
class Value;
}

namespace lumora {

class ORVAnimationManager;
class ORVKeyframe;
class ORVReader;

/// What timelines need to know of the single animated properties.
class ORVNodePropertyHelper {
public:
    /// The stored value as timelines hold it. A base position keeps its corner and units, a keyframe's has
    /// only its coordinates. Types without such a value leave `value` as it is.
    static void assignProtobufToCCValue(const ORVReader* reader, ORVNodeProperty::PropertyType type,
                                        const LumoraInfo::Value& stored, engine::Value* value,
                                        bool isBaseValue);

    /// The action that takes the property from one keyframe to the next, owned by the release pool; null when
    /// the property cannot be animated. Without `from` it takes the whole time up to `to`.
    static engine::FiniteTimeAction* getAction(ORVAnimationManager* manager, ORVKeyframe* from,
                                               ORVKeyframe* to, const std::string& property,
                                               engine::Node* node);
    /// Shows the value at once. `object` goes with the value of a sprite frame.
    static void setAnimatedProperty(ORVAnimationManager* manager, const std::string& property,
                                    engine::Node* node, const engine::Value& value,
                                    engine::RefCounted* object);
};

}  // namespace lumora
