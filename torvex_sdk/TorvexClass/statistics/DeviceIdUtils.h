#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/config/TorvexFile.h"

/// The id by which the servers know the device.
class DeviceIdUtils {
public:
    static DeviceIdUtils* getInstance() {
        static auto* const instance = new DeviceIdUtils();
        return instance;
    }

    /// Returns "" while the id is unknown.
    std::string getDeviceId() const { return TorvexFile::getInstance()->getDeviceId(); }

private:
    DeviceIdUtils() = default;
};
