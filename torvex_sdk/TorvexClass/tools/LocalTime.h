#pragma once

#include <string>

/// Returns the current time of the device's clock in its time zone, as analytics records give it:
/// "2023-11-15 12:00:00".
std::string localTimeText();
