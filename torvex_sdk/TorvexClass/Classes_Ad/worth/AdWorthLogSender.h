#pragma once

#include <functional>
#include <string>

namespace ad {

/// Makes the records of a numbered log about ads. Nobody sends them yet: each operation returns its record as
/// the text of a JSON object, whose member "id" tells what it is about, and writes it to the SDK's logger at
/// the level "debug". Main thread only.
class AdWorthLogSender {
public:
    static AdWorthLogSender* getInstance();

    std::string onAppPause();
    std::string onAppResume();
    std::string onLevelStart(int level);

    // ---- What happened to an ad unit's ad

    std::string onAdLoadSuccessed(const std::string& adKey);
    /// The record has the message only if `flag` is false.
    std::string onAdLoadFailed(const std::string& adKey, bool flag, const std::string& message);
    std::string onAdShow(const std::string& adKey);
    std::string onAdClicked(const std::string& adKey);

    // ---- An ad is about to be shown, if one is ready

    std::string onAdShouldShow_Banner();
    std::string onAdShouldShow_Interstitial();

    // ---- Where the player comes from

    /// Returns "" if the country is that of the last record, which an earlier run may have made.
    std::string onAdWorthCountryGot(const std::string& country);
    std::string onAdSourceGot(const std::string& api, const std::string& channel,
                              const std::string& subChannelFrom, const std::string& subChannelCreative,
                              const std::string& country, float price, const std::string& info);

    // ---- Other operations

    /// The player's network address is known. The record leaves out the server's time.
    std::string onGotIPAndServerTime(const std::string& ip, int serverTime);
    /// Tells about the first launch. Returns "" if an earlier call in this install has made the record.
    std::string _registUser();
    /// Returns the number of the next record. The numbers go on in the next run, and start again from 0 after
    /// 2147483645.
    int _logIndex();
    /// Posts the text up to its first NUL, and calls one of the callbacks in a later frame: the first if the
    /// server answers "ok", else the second. Both may be empty.
    void _postDataToServer(const std::string& url, const std::string& body,
                           const std::function<void()>& onSuccess, const std::function<void()>& onFailure);

private:
    AdWorthLogSender() = default;
};

}  // namespace ad
