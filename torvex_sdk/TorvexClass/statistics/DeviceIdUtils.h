#pragma once

#include <string>

/// The id by which the statistics know the device.
class DeviceIdUtils {
public:
    /// Returns the id, or "" while it is unknown. Once known, it stays the same for the whole install. Main
    /// thread only.
    static std::string getDeviceId();
};
