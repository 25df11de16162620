/*
 * Reads one of two kinds of pause from the settings and answers from it whether a show type must
 * wait.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdPauseShowAction.h"

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdGlobalData.h"
#include "torvex_sdk/TorvexClass/config/SettingsNode.h"

namespace ad {

AdPauseShowAction::AdPauseShowAction(const SettingsNode& config) {
    config.checkNames({"pause_show_type_fix_time", "pause_show_type_normal"});
    const SettingsNode timed = config.at("pause_show_type_fix_time");
    // The timed pause goes first: if it is an object, "pause_show_type_normal" has no effect.
    if (!timed.json().is_object()) {
        pausesAll_ = config.at("pause_show_type_normal").json().is_object();
        return;
    }
    // The product is computed in 64 bits, since 30 days are already 2,592,000,000 ms, more than an
    // int usually holds.
    const int64_t pause = int64_t{timed.getInt("duration_seconds")} * 1000;
    for (const SettingsNode& type : timed.at("showTypes").elements())
        if (type.lookUp(findAdShowType) == AdShowType::interstitial)
            pauseAfterInterstitialMs_ = pause;
    timed.checkNames();
}

bool AdPauseShowAction::isShowPaused(AdShowType showType) const {
    if (pausesAll_)
        return true;
    // Without a positive time there is no timed pause. With 30 seconds, an interstitial shown
    // 29,999 ms ago still pauses and one shown 30,000 ms ago does not.
    const int64_t last = AdGlobalData::getInstance()->getLastInterstitialAdShowTime();
    return showType == AdShowType::interstitial && last > 0 &&
           engine::wallMilliseconds() - last < pauseAfterInterstitialMs_;
}

}  // namespace ad
