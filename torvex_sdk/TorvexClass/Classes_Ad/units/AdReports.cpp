#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdReports.h"

#include "engine/app/MainThread.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/units/AdAdapterFactory.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace ad {
namespace {

/// Lets `find` look for the receiver on the main thread, which owns them all.
template <typename Receiver>
void reportTo(Receiver* (*find)(const std::string&), const std::string& adKey,
              const std::function<void(Receiver*)>& report) {
    engine::performOnMainThread([find, adKey, report] {
        if (Receiver* const receiver = find(adKey))
            report(receiver);
        else
            torvex::sdkLog().error("Ads: The Java side reports about \"{}\", which is unknown.", adKey);
    });
}

}  // namespace

void reportToAdUnit(const std::string& adKey, const std::function<void(AdAdapter*)>& report) {
    reportTo<AdAdapter>(
        [](const std::string& key) { return AdAdapterFactory::getInstance()->getAdapter(key); }, adKey,
        report);
}

void reportToBidder(const std::string& adKey, const std::function<void(AdBidder*)>& report) {
    reportTo<AdBidder>([](const std::string& key) { return AdBidderFactory::getInstance()->getBidder(key); },
                       adKey, report);
}

}  // namespace ad
