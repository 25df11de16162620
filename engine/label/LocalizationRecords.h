#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "engine/math/Color.h"

namespace engine {

/// Refers to a localized string by its key in a string table.
struct LocalizationModel {
    bool enabled = false;
    /// If false, the game's own string table is used.
    bool useCustomFile = false;
    std::string customFilePath;
    std::string key;
    friend bool operator==(const LocalizationModel&, const LocalizationModel&) = default;
};

/// Refers to a localized string by its key in a language table. Takes precedence over a LocalizationModel if
/// both are enabled.
struct LocalizationModelV2 {
    LocalizationModelV2() = default;
    LocalizationModelV2(bool enabled, std::string lanFile, std::string lanKey)
        : enabled(enabled), lanFile(std::move(lanFile)), lanKey(std::move(lanKey)) {}

    bool enabled = false;
    std::string lanFile;
    std::string lanKey;
    friend bool operator==(const LocalizationModelV2&, const LocalizationModelV2&) = default;
};

/// Bitmap font files by language code.
struct LocalizationFonts {
    /// Read from scene files, but not used.
    bool enabled = false;
    std::map<std::string, std::string, std::less<>> fontByLanguage;
    friend bool operator==(const LocalizationFonts&, const LocalizationFonts&) = default;
};

/// A label's appearance in a language that has no bitmap font.
struct FontOptConfig {
    /// A font file, or the name of a system font.
    std::string fontTTF = "Helvetica";
    Color4B fontColor;
    float fontSize = 12;
    Color4B outlineColor{0, 0, 0, 255};
    /// A value below 1 means no outline.
    int32_t outlineSize = 0;
    friend bool operator==(const FontOptConfig&, const FontOptConfig&) = default;
};

}  // namespace engine
