#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdReports.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"

namespace ad {

void reportToAdUnit(const std::string& adKey, std::function<void(AdAdapter*)> report) {
    engine::Director::getInstance()->getScheduler()->performOnMainThread([adKey, report = std::move(report)] {
        if (AdAdapter* const unit = AdAdapterFactory::getInstance()->getAdapter(adKey))
            report(unit);
        else
            engine::log("Ads: The Java side reports about \"%s\", which is no ad unit.", adKey.c_str());
    });
}

}  // namespace ad
