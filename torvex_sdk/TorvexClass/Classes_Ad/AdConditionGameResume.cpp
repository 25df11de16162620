/*
 * Refuses an ad while either reason stands; onResume() clears the first, so ask before it.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

namespace ad {

bool AdConditionGameResume::isResumeCanShow() const {
    return !pausedBySDK_ && !AdUtils::shared()->isReturnFromAd();
}

}  // namespace ad
