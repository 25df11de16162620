/*
 * Builds the plain actions that ActionRunner takes as its `create` argument; the tag, and the ease
 * where one applies, are added afterwards in createEased().
 */
#include "lumora/scripting/ActionRunners.h"

#include "engine/actions/ActionTransform.h"
#include "engine/math/WholeNumber.h"
#include "engine/sprite/ActionProgress.h"
#include "engine_ext/label/LbNumberIncrease.h"

namespace lumora {

using engine::ActionInterval;

ActionInterval* createRotation(float duration, float angle) {
    return engine::RotateTo::create(duration, angle);
}

ActionInterval* createScaling(float duration, float scale) {
    return engine::ScaleTo::create(duration, scale);
}

ActionInterval* createProgress(float duration, float from, float to) {
    return engine::ProgressFromTo::create(duration, from, to);
}

// Both ends become whole numbers before the action exists, so it never receives a fraction.
ActionInterval* createCount(float duration, float from, float to) {
    return orvaction::LbNumberIncrease::create(duration, engine::toInt(from), engine::toInt(to));
}

}  // namespace lumora
