#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthRequestController.h"

#include <algorithm>
#include <vector>

#include "engine/base/Base64.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/WorthTable.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"
#include "torvex_sdk/TorvexClass/tools/UnixTime.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace ad {
namespace {

// A request waits until more than this has passed since the last one.
constexpr int minSeconds = 180;
constexpr int minLevels = 4;

/// Where the floors are kept in the settings store.
constexpr char floorsKey[] = "AdWorthRequestController_SaveKey_AdEcpmMap";

// The names of pools.
constexpr const char* smaato = "smaato";
constexpr const char* pangle = "pangle";

constexpr AdShowType showTypes[] = {AdShowType::banner, AdShowType::interstitial, AdShowType::video};

/// Returns a negative number if the server has told none.
float toFloor(const Json& value) {
    return value.is_number() ? static_cast<float>(jsonDouble(value)) : AdWorthUtils::noFloor;
}

}  // namespace

AdWorthRequestController* AdWorthRequestController::getInstance() {
    static auto* const instance = new AdWorthRequestController();
    return instance;
}

AdWorthRequestController::AdWorthRequestController()
    : lastRequestTime_(-minSeconds), floors_(readWorthTable<float>(floorsKey)) {}

void AdWorthRequestController::onLevelStart(int level) {
    if (!AdUtils::shared()->isInitialized() || !isCanRequest(level))
        return;
    lastRequestTime_ = TorvexTool::getInstance()->getCurTimeSec();
    lastRequestLevel_ = level;
    sendRequestForEcpm(smaato);
}

bool AdWorthRequestController::isCanRequest(int level) const {
    if (AdWorthUtils::getInstance()->findCountry().empty())
        return false;
    if (secondsSince(lastRequestTime_) <= minSeconds)
        return false;
    return lastRequestLevel_ < 1 || level - lastRequestLevel_ > minLevels;
}

void AdWorthRequestController::sendRequestForEcpm(const std::string& adSource) {
    const std::string country = AdWorthUtils::getInstance()->findCountry();
    const std::string path = "/pelmarit/getsmaatoecpm.php?country=" + UrlEncodeHelper::url_encode(country) +
                             "&packagename=" + UrlEncodeHelper::url_encode(TorvexPlatform::getPackageName());
    requestFromServer("ad_worth", path, [this, adSource, country](const std::string* reply) {
        // The prices are of no use if another country was found meanwhile.
        if (reply && country == AdWorthUtils::getInstance()->getCountry())
            onReply(adSource, *reply);
    });
}

void AdWorthRequestController::onReply(const std::string& adSource, const std::string& reply) {
    // An answer without content means that no unit has a price. An error page says nothing about prices.
    if (reply.empty()) {
        _checkPlatformAdIsExist({});
        return;
    }
    const std::vector<uint8_t> text = engine::decodeBase64(reply.c_str());
    Json floors;
    if (!parseJsonText(std::string(text.begin(), text.end()), &floors) || !floors.is_object()) {
        torvex::logErrorOnce("The server \"ad_worth\" answers no prices for ads, but something else.");
        return;
    }
    _setDataFromServer(adSource, floors);
    if (floors.contains("floor_prices"))
        _parseAdFloor(jsonAt(floors, "floor_prices"));
}

/// Enters the price that a network has for each show type. It belongs to the first unit of the network's
/// pool.
void AdWorthRequestController::_setDataFromServer(const std::string& adSource, const Json& reply) {
    for (const AdShowType showType : showTypes) {
        const std::string word = getAdshowTypeString(showType);
        const float ecpm = toFloor(jsonAt(reply, word));
        if (ecpm < 0)
            continue;
        floors_[adSource + "_" + word] = ecpm;
        const std::vector<AdPoolItem>& units = AdWorthUtils::getUnits(showType);
        const auto unit = std::find_if(units.begin(), units.end(),
                                       [&](const AdPoolItem& item) { return item.platform == adSource; });
        if (unit != units.end() && !unit->adKey.empty())
            AdWorthUtils::getInstance()->setEcpmForAdKey(unit->adKey, ecpm);
    }
    storeWorthTable(floorsKey, floors_);
}

/// Enters the prices of single units.
void AdWorthRequestController::_parseAdFloor(const Json& floorPrices) {
    std::map<std::string, float> floors;
    for (const AdShowType showType : showTypes) {
        for (const auto& [adKey, value] : jsonObject(floorPrices, getAdshowTypeString(showType) + "s")) {
            const float ecpm = toFloor(value);
            if (ecpm >= 0 && !adKey.empty() && isAdKey(adKey))
                floors[adKey] = ecpm;
        }
    }
    if (floors.size() > mostUnits)
        return;
    _checkPlatformAdIsExist(floors);
    storeWorthTable(floorsKey, floors_);
}

/// Replaces all prices. The units of the two networks that are not in `floors` then have none.
void AdWorthRequestController::_checkPlatformAdIsExist(const std::map<std::string, float>& floors) {
    std::map<std::string, float> ecpms = floors;
    for (const AdShowType showType : showTypes) {
        for (const AdPoolItem& unit : AdWorthUtils::getUnits(showType)) {
            const bool isPriced = unit.platform == smaato || unit.platform == pangle;
            // The table's entry without a key would count for other units, too.
            if (isPriced && !unit.adKey.empty())
                ecpms.emplace(unit.adKey, AdWorthUtils::noFloor);
        }
    }
    AdWorthUtils::getInstance()->setEcpms(ecpms);
    floors_ = floors;
}

}  // namespace ad
