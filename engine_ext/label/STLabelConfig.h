/*
 * Holds the settings that may differ between the layers of a LabelPlus, which exchanges them as a
 * list, topmost first.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/label/LocalizationRecords.h"
#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

/// One layer of a stacked label.
struct STLabelConfig {
    std::string fontFile = "missing-font.fnt";
    engine::LocalizationFonts fonts;
    engine::Color3B color;
    uint8_t opacity = 255;
    engine::Vec2 offset;
};
