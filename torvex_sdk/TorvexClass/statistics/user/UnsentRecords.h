#pragma once

#include <set>
#include <string>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/net/NetAct.h"

namespace gtuser2 {

/// The records of one kind (GTDataProp or GTDataPurchase) that the statistics server has not accepted yet.
/// The settings store keeps them. Main thread only, and the object must outlive its requests.
class UnsentRecords {
public:
    /// `act` uploads the records, and `key`, which must be a constant, is what they are stored under.
    UnsentRecords(NET_ACT act, const char* key) : act_(act), key_(key) {}

    /// Stores the new records, if any. Then uploads those that are not on their way already, or the first of
    /// them if all are too many for a request. The others, and those that the server does not accept, wait
    /// for the next call. If more than a thousand wait, the oldest are dropped.
    void send(const std::string& packageName, const std::vector<nlohmann::json>& newRecords);

private:
    std::vector<nlohmann::json> load() const;
    void store(const std::vector<nlohmann::json>& records) const;
    void receiveReply(const std::string& reply, const std::set<int>& sent);

    NET_ACT act_;
    const char* key_;
    std::set<int> onTheirWay_;  ///< the records in unanswered requests, by their "ai"
};

}  // namespace gtuser2
