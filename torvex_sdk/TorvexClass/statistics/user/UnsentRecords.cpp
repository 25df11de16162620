/*
 * Keeps records in the settings store until the server has accepted them. send() stores new ones
 * before it uploads, so they outlast a failed request or the end of the app. onTheirWay_ keeps a
 * record out of a second request while the first is unanswered, and receiveReply() lifts that mark
 * in any case, but deletes the record only on success. Records are told apart by their "ai".
 */
#include "torvex_sdk/TorvexClass/statistics/user/UnsentRecords.h"

#include <algorithm>

#include "engine/settings/SettingsStore.h"
#include "torvex_sdk/TorvexClass/net/GameToolNet.h"
#include "torvex_sdk/TorvexClass/net/ServerReply.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace gtuser2 {
namespace {

constexpr int retries = 3;
constexpr int retryDelaySeconds = 5;

/// An upload has at most so many records. More would hardly fit into a request.
constexpr size_t maxRecords = 100;
/// The most records that wait for the server. Some players have no network for weeks, and each new record
/// means to read and write them all.
constexpr size_t maxWaiting = 1000;

bool isAccepted(const std::string& reply) {
    Json json;
    parseJsonText(reply, &json);
    return isRequestAccepted(reply) && jsonString(jsonAt(json, "data"), "info") != "timeout";
}

}  // namespace

void UnsentRecords::send(const std::string& packageName, const std::vector<Json>& newRecords) {
    std::vector<Json> records = load();
    records.insert(records.end(), newRecords.begin(), newRecords.end());
    if (records.size() > maxWaiting)
        records.erase(records.begin(), records.end() - maxWaiting);
    if (!newRecords.empty())
        store(records);

    // This thins out only the local copy. The stored list still has the records that are on their
    // way, in case their request fails.
    std::erase_if(records,
                  [this](const Json& record) { return onTheirWay_.count(jsonInt(record, "ai")) > 0; });
    if (records.empty())
        return;
    records.resize(std::min(records.size(), maxRecords));
    GameToolNet* const net = GameToolNet::getInstance();
    const std::string data = net->encryptWhatFits(&records, [&](const std::vector<Json>& fitting) {
        return compactJsonText(Json{{"pck", packageName}, {"props", fitting}});
    });
    // The numbers are collected only now, since the list may have been shortened to fit. Of 150
    // waiting records at most 100 are marked, and the others stay free for the next call.
    std::set<int> sent;
    for (const Json& record : records)
        sent.insert(jsonInt(record, "ai"));
    onTheirWay_.insert(sent.begin(), sent.end());

    net->sendHttp(
        act_, data, [this, sent](const std::string& reply) { receiveReply(reply, sent); }, retries,
        retryDelaySeconds);
}

void UnsentRecords::receiveReply(const std::string& reply, const std::set<int>& sent) {
    for (const int index : sent)
        onTheirWay_.erase(index);
    if (!isAccepted(reply))
        return;
    // The list is loaded again because send() may have added to it in the meantime. If 7 and 8
    // were sent and 9 came later, 9 remains.
    std::vector<Json> records = load();
    std::erase_if(records, [&](const Json& record) { return sent.count(jsonInt(record, "ai")) > 0; });
    store(records);
}

std::vector<Json> UnsentRecords::load() const {
    Json records;
    parseJsonText(engine::SettingsStore::getInstance()->getStringForKey(key_), &records);
    return jsonArray(records);
}

void UnsentRecords::store(const std::vector<Json>& records) const {
    engine::SettingsStore::getInstance()->setStringForKey(
        key_, records.empty() ? "" : compactJsonText(Json(records)));
}

}  // namespace gtuser2
