#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <utility>

#include <nlohmann/json_fwd.hpp>

#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidder.h"

namespace ad {

/// Why the bidders are asked to take part in a request. The bidding service knows the numbers.
enum class RequestTiming {
    interstitialShown = 3,
    interstitialFailed = 4,
    start = 9,
    timer = 10,
};

/// A bidder whose price comes from the bidding service, and not from its network. The network only gives it a
/// token, which goes into the next request to the service. AdServerBidPreloader sends those requests. Each
/// network has a class of its own.
class AdServerBidder : public AdBidder {
public:
    /// `unit` must live until the process ends.
    explicit AdServerBidder(AdAdapter* unit);

    /// Returns false: there is no price to ask the network for.
    bool isCanRequestPrice() const override { return false; }
    void auctionWin(float price) override;
    void preloadAd(AdPreloadListener* listener) override;

    // ---- The request

    /// Returns whether the bidder needs a token: it has none and waits for none, and it has no use for its
    /// last bid any more.
    bool _isCanGetToken() const;
    /// Asks the network for a token. `callback` runs once: when there is a token, or when
    /// getServerBidTokenFailed() was called. Does nothing, and drops the callback, if the bidder needs none.
    void generateBidToken(RequestTiming timing, std::function<void()> callback);
    /// Returns whether the bidder waits for a token.
    bool isRequestingToken() const { return tokenCallback_ != nullptr; }
    void gotServerBidToken(const std::string& token) override;
    void getServerBidTokenFailed() override;
    /// Returns what the request tells about this unit, and forgets the token. Returns null without a token.
    /// `repeated` tells whether there was a request since the last show of this type.
    nlohmann::json takePoint(bool repeated);

    // ---- The reply

    /// Takes over the service's decision about this unit. Returns true if the unit has won there, and has a
    /// price now.
    bool onGotResponseResult(const nlohmann::json& result);

protected:
    struct Token {
        std::string text;
        int64_t time;  ///< when it came, in seconds since 1970
        RequestTiming timing;
    };

    /// Asks the network.
    virtual void requestToken();
    virtual nlohmann::json _packagingPoint(const Token& token, bool repeated) const = 0;
    virtual void _handleServerAuctionWin(float price, const nlohmann::json& result);

    /// Keeps what belongs to a price: the markup with which the ad is loaded, and the addresses that want to
    /// know how the auction went.
    void keepMarkup(const nlohmann::json& result);
    using Macros = std::initializer_list<std::pair<const char*, std::string>>;
    /// Calls one of those addresses, with the first occurrence of each macro replaced by its value.
    void sendWinNotice(const Macros& macros) const { _notifySendHttp(winUrl_, macros); }
    void sendLossNotice(const Macros& macros) const { _notifySendHttp(lossUrl_, macros); }
    static std::string textOf(float price);
    /// The reason for a loss, as OpenRTB numbers them.
    static constexpr const char* lostToHigherBid = "102";

    /// Reads a number of the reply. It is always finite.
    static float priceOf(const nlohmann::json& result, const char* name);

private:
    static void _notifySendHttp(std::string url, const Macros& macros);
    void _handleServerAuctionLoss(float price);

    std::function<void()> tokenCallback_;  ///< empty unless a request for a token is open
    RequestTiming timing_ = RequestTiming::start;
    std::optional<Token> token_;

    std::string markup_;
    std::string winUrl_;
    std::string lossUrl_;
};

}  // namespace ad
