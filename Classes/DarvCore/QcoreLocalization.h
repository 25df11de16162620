#pragma once

#include <string>

#include "engine/base/Value.h"

/// Texts that the game builds in code, in the device's language. Scene files have theirs elsewhere. Main
/// thread only.
class QcoreLocalization {
public:
    /// Reads the language's file on first use; a later change of the device's language is not seen.
    static QcoreLocalization* getInstance();

    /// Reads the file now. The program uses getInstance(); this is for tests.
    QcoreLocalization();

    /// "" for an unknown key, and for every key when the language has no file.
    std::string getString(const std::string& key) const;

private:
    engine::ValueMap texts_;
};
