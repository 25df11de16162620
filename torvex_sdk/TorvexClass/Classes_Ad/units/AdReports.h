#pragma once

#include <functional>
#include <string>

namespace ad {

class AdAdapter;
class AdBidder;

// These tell an ad unit or a bidder, by its key, what the Java side reports about it. Any thread may call
// them: `report` runs on the main thread, in the order of all such calls. If nothing has that key, the report
// is logged and dropped.

void reportToAdUnit(const std::string& adKey, const std::function<void(AdAdapter*)>& report);
void reportToBidder(const std::string& adKey, const std::function<void(AdBidder*)>& report);

}  // namespace ad
