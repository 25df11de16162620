#include "torvex_sdk/TorvexClass/TorvexAd/HouseAdReply.h"

#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace {

/// More apps than one maker has, and longer texts than package names and URLs are. The signature in a URL can
/// take 2000 characters.
constexpr size_t mostApps = 100;
constexpr size_t longestName = 1000;
constexpr size_t longestUrl = 4000;

bool isUsable(const HouseAdReply::App& app) {
    return !app.package.empty() && !app.archiveUrl.empty() && app.package.size() <= longestName &&
           app.archiveUrl.size() <= longestUrl && app.adsId.size() <= longestName;
}

}  // namespace

HouseAdReply::HouseAdReply(const std::string& text) {
    Json reply;
    parseJsonText(text, &reply);
    const Json& status = jsonAt(reply, "status");
    isAccepted = status.is_number() && status == 1;

    Json list;
    if (!parseJsonText(TorvexTool::getInstance()->decrypt(jsonString(reply, "data")), &list))
        return;
    apps.emplace();
    for (const Json& entry : jsonArray(list)) {
        const App app{jsonString(entry, "productId"), jsonString(entry, "adsId"), jsonString(entry, "Path")};
        if (isUsable(app) && apps->size() < mostApps)
            apps->push_back(app);
    }
}
