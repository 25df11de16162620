#include "torvex_sdk/TorvexClass/TorvexAd/HouseAdReply.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/TorvexTool.h"

HouseAdReply::HouseAdReply(const std::string& text) {
    Json reply;
    parseJsonText(text, &reply);
    const Json& status = jsonAt(reply, "status");
    isAccepted = status.is_number() && status == 1;

    Json list;
    if (!parseJsonText(TorvexTool::getInstance()->decrypt(jsonString(reply, "data")), &list))
        return;
    apps.emplace();
    for (const Json& app : jsonArray(list))
        apps->push_back({jsonString(app, "productId"), jsonString(app, "adsId"), jsonString(app, "Path")});
}
