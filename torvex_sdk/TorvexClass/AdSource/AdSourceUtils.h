#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

class AdMobResponseEvent;

namespace adsource {

/// Finds out which ad brought the player. It asks several sources, which answer when they like or never, and
/// believes the most reliable one so far that names a channel. Main thread only.
class AdSourceUtils {
public:
    /// The first call takes up what earlier runs have found out.
    static AdSourceUtils* getInstance();

    // ---- The result. Before any source has answered, the texts are empty and the price is 0.

    std::string getCurrentChannel() const { return maxPrioritySource_.channel; }
    std::string getCurrentSubChannelFrom() const { return maxPrioritySource_.subChannelFrom; }
    std::string getCurrentSubChannelCreative() const { return maxPrioritySource_.subChannelCreative; }
    std::string getCurrentCountry() const { return maxPrioritySource_.country; }
    float getCurrentPrice() const { return maxPrioritySource_.price; }
    /// Returns the number of the network: 12 stands for an unknown one, and 13 for none.
    int getChannelPlatform() const { return maxPrioritySource_.getChannelPlatform(); }
    /// Returns whether the maker's attribution service cannot change the channel any more: it has answered,
    /// or a source at least as reliable has named one.
    bool isChannelKnown() const;

    // ---- Requests. Each does nothing if it is under way, was answered for good, or cannot be sent yet.

    /// Asks every source that could still change the result.
    void requestAllSource();
    /// Asks the maker's attribution service. It needs the advertising id.
    void callS2SApi();
    /// Reports the first launch to Google Ads, which answers whether an ad of theirs brought the player. It
    /// may fail four times in a run.
    void callGoogleS2SAPI();
    /// Tells the maker's attribution service that its own answer has lost to a better one.
    void ignoreS2SUser();
    /// Uploads everything that the sources have told, if that has changed since the last upload.
    void sendLogs();

    // ---- Answers

    /// Takes a new record and tells everybody who depends on it. Of each text it keeps 1000 bytes. `name`
    /// says in the logs who sent it.
    void receiveAdSource(const std::string& name, const AdSource& received);

    void platformCallback_onGoogleReferrerApiGot(const std::string& referrer);
    void platformCallback_onGoogleReferrerBroadcastGot(const std::string& referrer);
    void platformCallback_onFacebookApiGot(const std::string& referrer);
    void platformCallback_onFacebookContentProvider(const std::string& campaignId,
                                                    const std::string& subChannelFrom);
    void platformCallback_adJustCallBack(const std::string& channel, const std::string& subChannelFrom,
                                         const std::string& subChannelCreative, float price);
    void googleS2SAPICallback(const AdMobResponseEvent& response);

private:
    AdSourceUtils();

    static bool _isNeedUpdateSource(const AdSource& candidate, const AdSource& current);
    bool _updateMaxPrioritySource(const AdSource& candidate);
    void receiveGoogleReferrer(const std::string& name, const std::string& referrer);
    void readS2SReply(const std::string& text);

    AdSource maxPrioritySource_;  ///< the best record so far
    int googleS2SCallCount_ = 0;  ///< the answers of Google Ads in this run
};

}  // namespace adsource
