#pragma once

#include <vector>

#include "lumora/tools/SceneBuilder.h"

// Keyframes for SceneNode::animate(). Times are in seconds from the start of the timeline.
namespace content {

using Keyframes = std::vector<lumora::SceneKeyframe>;

/// Returns the keyframes of `first` followed by those of `second`, which must not begin earlier.
Keyframes operator+(Keyframes first, const Keyframes& second);

/// Keeps any property at one value.
Keyframes hold(const lumora::SceneValue& value);
/// Keeps any property at `from` until `start`, then takes it to `to`.
Keyframes change(float start, float duration, const lumora::SceneValue& from, const lumora::SceneValue& to,
                 lumora::SceneEasing easing = lumora::EasingType::Linear);
/// Swings any property from one value to the other and back, `times` times within `duration`.
Keyframes swing(float duration, int times, const lumora::SceneValue& oneEnd,
                const lumora::SceneValue& otherEnd);

/// For "scale": grows from nothing to `scale`, overshooting a little.
Keyframes popIn(float start, float duration, float scale = 1);
/// For "scale": swells a little and shrinks to nothing.
Keyframes popOut(float start, float duration, float scale = 1);
/// For "scale": goes from `scale` to `peak` and back.
Keyframes pulse(float start, float duration, float peak, float scale = 1);
/// For "opacity".
Keyframes fadeIn(float start, float duration, int opacity = 255);
Keyframes fadeOut(float start, float duration, int opacity = 255);

}  // namespace content
