#pragma once

#include <string>

/// The device's full language code, such as "zh-Hans-CN"; "" before there is an application to ask.
std::string getDeviceLanguageCode();
