#pragma once

#include <string>

namespace engine {
struct HttpResponse;
}

/// Whether Google Ads credits a conversion to one of its ads.
enum S2SRESULT_TYPE : int {
    S2S_RESULT_ATTRIBUTED = 0,
    S2S_RESULT_NOT_ATTRIBUTED = 1,
    S2S_RESULT_ERROR = 2,
};

/// What Google Ads has answered to a conversion. The texts are empty and the price is 0 unless the conversion
/// is attributed to an ad.
class AdMobResponseEvent {
public:
    /// Reads the answer to a conversion request.
    static AdMobResponseEvent fromResponse(const engine::HttpResponse& response);
    /// Returns an event for a failure.
    static AdMobResponseEvent fromError(const std::string& message);

    AdMobResponseEvent(std::string channel, std::string subchannel, std::string material, std::string country,
                       float price, S2SRESULT_TYPE resultType);

    std::string GetChannel() const { return channel_; }
    /// Returns the name of the campaign.
    std::string GetSubchannel() const { return subchannel_; }
    /// Returns the number of the advertiser's account, or "" if the campaign's name has no country and price.
    std::string GetMaterial() const { return material_; }
    /// Return the country and the price that the campaign's name tells, or "" and 0.
    std::string GetCountry() const { return country_; }
    float GetPrice() const { return price_; }
    S2SRESULT_TYPE GetResultType() const { return resultType_; }
    /// Returns what went wrong, or "" if the result is no error.
    std::string GetErrorMsg() const { return errorMsg_; }
    void SetErrorMsg(const std::string& message) { errorMsg_ = message; }

private:
    std::string channel_;
    std::string subchannel_;
    std::string material_;
    std::string country_;
    float price_;
    S2SRESULT_TYPE resultType_;
    std::string errorMsg_;
};
