#pragma once

#include <array>
#include <vector>

#include "engine/base/RefCounted.h"
#include "engine/base/RefPtr.h"
#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "lumora/timeline/EasingType.h"

namespace lumora {

/// One keyframe of a timeline.
class ORVKeyframe : public engine::RefCounted {
public:
    using EasingType = lumora::EasingType;
    using EasingOptions = std::array<float, 4>;

    const engine::Value& getValue() const { return value_; }
    void setValue(const engine::Value& value) { value_ = value; }

    /// Returns the sprite frame of a sprite-frame keyframe, or null for other keyframes.
    engine::RefCounted* getObject() const { return object_.get(); }
    void setObject(engine::RefCounted* object) { object_ = object; }

    /// Returns the time in seconds from the start of the sequence.
    float getTime() const { return time_; }
    void setTime(float seconds) { time_ = seconds; }

    /// Returns the easing of the segment that starts at this keyframe. Its options are listed in EasingType.
    EasingType getEasingType() const { return easingType_; }
    void setEasingType(EasingType type) { easingType_ = type; }
    const EasingOptions& getEasingOpt() const { return easingOptions_; }
    void setEasingOpt(const EasingOptions& options) { easingOptions_ = options; }

    /// Returns the points of the curved path to the next keyframe, in the units stored in the file.
    const std::vector<engine::Vec2>& getEqualPoints() const { return equalPoints_; }
    void setEqualPoints(std::vector<engine::Vec2> points) { equalPoints_ = std::move(points); }

private:
    engine::Value value_;
    engine::RefPtr<engine::RefCounted> object_;
    float time_ = 0;
    EasingType easingType_ = EasingType::Instant;
    EasingOptions easingOptions_ = {};
    std::vector<engine::Vec2> equalPoints_;
};

}  // namespace lumora
