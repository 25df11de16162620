#pragma once

#include <functional>
#include <string>

namespace ad {

class AdAdapter;

/// Tells an ad unit, by its key, what the Java side reports about it. Any thread may call this: `report` runs
/// on the main thread, in the order of the calls. If there is no such unit, the report is logged and dropped.
void reportToAdUnit(const std::string& adKey, std::function<void(AdAdapter*)> report);

}  // namespace ad
