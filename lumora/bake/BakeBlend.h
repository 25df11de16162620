#pragma once

#include "engine/math/Color.h"
#include "engine/math/WholeNumber.h"

/// Returns the colour that lies `t`, from 0 to 1, of the way between the two.
inline engine::Color4B blend(engine::Color4B from, engine::Color4B to, float t) {
    const auto mix = [t](uint8_t a, uint8_t b) { return engine::toByte(a + float(b - a) * t); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}
