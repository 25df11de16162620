#pragma once

#include <string>

#include "Classes/game/Singleton.h"
#include "engine/base/Value.h"

/// Translations, in the device's language, of the strings that the game builds in code. Strings in scene
/// files are localized separately. The language's file is read once, so a later change of the device's
/// language has no effect. Main thread only.
class QcoreLocalization : public Singleton<QcoreLocalization> {
public:
    /// Reads the language's file. Public for tests only; the game uses getInstance().
    QcoreLocalization();

    /// Returns the translation, or an empty string if the key is unknown or the language's file is missing.
    std::string getString(const std::string& key) const;

private:
    engine::ValueMap texts_;
};
