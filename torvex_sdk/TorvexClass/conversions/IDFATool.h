#pragma once

#include <string>

/// Keeps the device's advertising id. It is not requested yet, so it is never known.
class IDFATool {
public:
    static IDFATool* getInstance() {
        static auto* const instance = new IDFATool();
        return instance;
    }

    /// Returns "" while the id is unknown.
    std::string getIDFAForUnity() const { return {}; }

private:
    IDFATool() = default;
};
