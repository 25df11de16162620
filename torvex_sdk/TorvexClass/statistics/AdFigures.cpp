#include "torvex_sdk/TorvexClass/statistics/AdFigures.h"

#include <utility>

#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthStatistic.h"
#include "torvex_sdk/TorvexClass/tools/Thousandths.h"

std::vector<int> getAdFigures() {
    using enum ad::AdShowType;
    const ad::AdWorthStatistic& ads = *ad::AdWorthStatistic::getInstance();
    std::vector<int> figures;
    const auto add = [&figures](int shows, float worth) {
        figures.insert(figures.end(), {shows, toThousandths(worth)});
    };

    add(ads.adShow("torvex"), ads.adWorth("torvex"));
    for (const char* network : {"admob", "facebook"})
        figures.insert(figures.end(),
                       {ads.adShow_Max(interstitial, network), ads.adShow_Max(video, network)});
    constexpr std::pair<ad::AdShowType, const char*> units[] = {
        {interstitial, "facebook"}, {video, "facebook"}, {banner, "admob"},
        {interstitial, "admob"},    {video, "admob"},
    };
    for (const auto& [showType, network] : units)
        add(ads.adShow(showType, network), ads.adWorth(showType, network));
    for (const ad::AdShowType showType : {banner, interstitial, video})
        add(ads.adShow(showType), ads.adWorth(showType));
    add(ads.adShow_All(), ads.adWorth_All());
    return figures;
}
