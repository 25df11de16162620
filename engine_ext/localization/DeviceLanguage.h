#pragma once

#include <string>

/// Returns the device's full language code, such as "zh-Hans-CN", or "" if the Application does
/// not exist yet.
std::string getDeviceLanguageCode();
