#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "engine/math/Color.h"

namespace engine {

/// A text by key in a string table.
struct LocalizationModel {
    bool enabled = false;
    /// Off: the game's own string table is meant.
    bool useCustomFile = false;
    std::string customFilePath;
    std::string key;
    friend bool operator==(const LocalizationModel&, const LocalizationModel&) = default;
};

/// A text by key in a language table. Goes before a LocalizationModel where both are enabled.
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
    /// Carried along from scene files; nothing acts on it.
    bool enabled = false;
    std::map<std::string, std::string, std::less<>> fontByLanguage;
    friend bool operator==(const LocalizationFonts&, const LocalizationFonts&) = default;
};

/// How a label looks in a language that has no bitmap font.
struct FontOptConfig {
    /// A font file, or the name of a system font.
    std::string fontTTF = "Helvetica";
    Color4B fontColor;
    float fontSize = 12;
    Color4B outlineColor{0, 0, 0, 255};
    /// Below 1 for none.
    int32_t outlineSize = 0;
    friend bool operator==(const FontOptConfig&, const FontOptConfig&) = default;
};

}  // namespace engine
