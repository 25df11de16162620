#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdPauseShowAction.h"

#include <algorithm>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {

AdPauseShowAction::AdPauseShowAction(const Json& config) {
    const Json& timed = jsonAt(config, "pause_show_type_fix_time");
    if (!timed.is_object()) {
        pausesAll_ = jsonAt(config, "pause_show_type_normal").is_object();
        return;
    }
    const Json::array_t& types = jsonArray(timed, "showTypes");
    if (std::find(types.begin(), types.end(), "INTERSTITIAL") != types.end())
        pauseAfterInterstitialMs_ = int64_t{jsonInt(timed, "duration_seconds")} * 1000;
}

bool AdPauseShowAction::isShowPaused(AdShowType showType) const {
    if (pausesAll_)
        return true;
    const int64_t last = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
    return showType == AdShowType::interstitial && last > 0 &&
           engine::wallMilliseconds() - last < pauseAfterInterstitialMs_;
}

}  // namespace ad
