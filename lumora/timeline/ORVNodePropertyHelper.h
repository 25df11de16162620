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

/// The property-specific parts of timelines: converting, animating and applying values.
class ORVNodePropertyHelper {
public:
    /// Converts a stored value to the form that timelines use. A base position keeps its reference corner and
    /// units; a keyframe position has only coordinates. Leaves `value` unchanged for types that have no
    /// keyframe value (see hasKeyframeValue()).
    static void assignProtobufToCCValue(const ORVReader* reader, ORVNodeProperty::PropertyType type,
                                        const LumoraInfo::Value& stored, engine::Value* value,
                                        bool isBaseValue);

    /// Returns the action that animates the property from one keyframe to the next, owned by the release
    /// pool, or null if the property cannot be animated. If `from` is null, the action lasts from time 0
    /// until `to`.
    static engine::FiniteTimeAction* getAction(ORVAnimationManager* manager, ORVKeyframe* from,
                                               ORVKeyframe* to, const std::string& property,
                                               engine::Node* node);
    /// Applies the value immediately. For a sprite-frame value, `object` is the sprite frame.
    static void setAnimatedProperty(ORVAnimationManager* manager, const std::string& property,
                                    engine::Node* node, const engine::Value& value,
                                    engine::RefCounted* object);
};

}  // namespace lumora
