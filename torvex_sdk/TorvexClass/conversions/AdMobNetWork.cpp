/*
 * Sends a conversion to Google Ads as a chain of asynchronous requests. SendAdMobEvent() first
 * asks the time services in the order of their table until one gives a readable reply; that reply
 * supplies the timestamp, and the player's address goes to the analytics on the way.
 * SendS2SRequest() then posts the URL from makeUrl() and turns the answer into an
 * AdMobResponseEvent. The request's data is copied from step to step, and the chain ends in
 * report(), with either an answer or an error.
 */
#include "torvex_sdk/TorvexClass/conversions/AdMobNetWork.h"

#include <iterator>
#include <utility>

#include <fmt/format.h>

#include "engine/net/HttpClient.h"
#include "torvex_sdk/TorvexClass/analytics/OrvGoogleAnalytics.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/SdkLog.h"

namespace {

/// A service that tells the time and the player's IP address.
struct TimeService {
    const char* server;  ///< its name in "app.txt"
    const char* path;
    // The fields of the JSON reply that hold the address and the time; each service names them
    // differently.
    const char* ipName;
    const char* timeName;
};

// The order is that in which the services are tried. GetUnixTimeAndIP() and PaseTimeSeverData()
// take an index into this table.
constexpr TimeService timeServices[] = {
    {"time_service", "/api/ip", "client_ip", "unixtime"},
    {"tracking", "/adtrack/www/wwwroot/getip.php", "ip", "time"},
};

/// The names of the events by S2SEVENT_TYPE, except S2S_EVENT_CUSTOM.
constexpr const char* eventNames[] = {"",
                                      "first_open",
                                      "in_app_purchase",
                                      "view_item_list",
                                      "view_item",
                                      "add_to_cart",
                                      "session_start",
                                      "view_search_results",
                                      "ecommerce_purchase"};

/// Returns the URL of a conversion, or "" if "app.txt" does not name the service.
std::string getConversionUrl(const std::string& path) {
    return TorvexAppConfig::getInstance()->getServerUrl("google_ads", path);
}

/// Returns whether a credential is missing. "app.txt" must have a text for each.
bool isUnset(const std::string& credential) {
    return credential.empty() || credential == "unset";
}

// The callback gets a pointer to this function's own copy of the event, which is gone once the
// callback returns. A receiver that needs the event later must copy it.
void report(AdMobCallback callback, AdMobResponseEvent event) {
    if (callback)
        callback(&event);
}

}  // namespace

AdMobRequestEvent::AdMobRequestEvent(S2SEVENT_TYPE type, const char* name) {
    // The type goes first because it may set a default name, which an explicit name must then
    // override. The other way round, the type's name would replace the given one.
    SetEventType(type);
    if (name)
        SetEventName(name);
}

void AdMobRequestEvent::SetEventType(S2SEVENT_TYPE type) {
    type_ = type;
    // S2S_EVENT_NONE and types beyond the table leave the name as it was, so a custom event keeps
    // a name that was set before its type.
    if (type > S2S_EVENT_NONE && static_cast<size_t>(type) < std::size(eventNames))
        name_ = eventNames[type];
}

AdMobNetWork* AdMobNetWork::getInstance(const std::string& devToken, const std::string& linkId) {
    static auto* const instance = new AdMobNetWork(devToken, linkId);
    return instance;
}

AdMobNetWork::AdMobNetWork(std::string devToken, std::string linkId)
    : devToken_(std::move(devToken)), linkId_(std::move(linkId)) {
    // An empty URL means that the service is not configured; missing credentials are then no
    // error.
    if ((isUnset(devToken_) || isUnset(linkId_)) && !getConversionUrl("").empty())
        torvex::sdkLog().error(
            "Google Ads cannot take conversions without googleS2SToken and googleS2SLinkId in \"app.txt\".");
}

void AdMobNetWork::SendAdMobEvent(const AdMobRequestEvent& event, const std::string& appVersion,
                                  const std::string& osVersion, const std::string& advertisingId,
                                  AdMobCallback callback) const {
    GetUnixTimeAndIP({event, appVersion, osVersion, advertisingId, callback}, 0);
}

void AdMobNetWork::GetUnixTimeAndIP(const Request& request, size_t service) const {
    // An index equal to the table's size means that each service has failed: with two services,
    // the calls run through 0, 1 and 2. The callback gets its error even if the service is not
    // configured and nothing is logged.
    if (service == std::size(timeServices)) {
        if (!getConversionUrl("").empty())
            torvex::logErrorOnce("A conversion for Google Ads is lost, because no service tells the time.");
        report(request.callback, AdMobResponseEvent::fromError("[err 5]: ip time"));
        return;
    }
    // The lambda copies the request, since the reference may no longer be valid when the reply
    // comes. Capturing `this` is possible because the instance is never destroyed.
    requestFromServer(timeServices[service].server, timeServices[service].path,
                      [this, request, service](const std::string* reply) {
                          if (reply)
                              PaseTimeSeverData(request, service, *reply);
                          else
                              GetUnixTimeAndIP(request, service + 1);
                      });
}

void AdMobNetWork::PaseTimeSeverData(const Request& request, size_t service, const std::string& body) const {
    Json reply;
    // A reply that is not JSON counts as a failure of this service, so the next one gets its turn.
    if (!parseJsonText(body, &reply)) {
        // The answer itself may tell the player's IP address.
        torvex::logErrorOnce("The time of \"{}\" cannot be read: {}", timeServices[service].server,
                             findJsonFault(body));
        GetUnixTimeAndIP(request, service + 1);
        return;
    }
    const int time = jsonInt(reply, timeServices[service].timeName);
    constexpr size_t longestIp = 45;  // that of an IPv4 address in the form of IPv6
    const std::string ip = jsonString(reply, timeServices[service].ipName);
    if (ip.size() <= longestIp)
        orvAnalytics::OrvGoogleAnalytics::getInstance()->onGotIPAndServerTime(ip, time);
    SendS2SRequest(request, time);
}

void AdMobNetWork::SendS2SRequest(const Request& request, int time) const {
    engine::HttpRequest http;
    http.method = engine::HttpRequest::Method::Post;
    http.url = getConversionUrl(makeUrl(request, time));
    // Set after the URL, because the lambda copies it for the log. It cannot refer to `http`,
    // which is moved into the client below.
    http.callback = [url = http.url, callback = request.callback](const engine::HttpResponse* response) {
        // The event is made before the checks, which only choose what to log, so the callback is
        // served in each case.
        const AdMobResponseEvent event = AdMobResponseEvent::fromResponse(*response);
        if (!response->succeeded)
            logFailedRequest(url, *response);
        else if (event.GetResultType() == S2S_RESULT_ERROR)
            torvex::logErrorOnce("Google Ads has not taken a conversion: {:.200}", event.GetErrorMsg());
        report(callback, event);
    };
    engine::HttpClient::getInstance()->send(std::move(http));
}

std::string AdMobNetWork::makeUrl(const Request& request, int time) const {
    const AdMobRequestEvent& event = request.event;
    // The service is used to the second "&" before a custom event.
    const char* const nameParameter = event.GetEventType() == S2S_EVENT_CUSTOM
                                          ? "&app_event_type=custom&app_event_name="
                                          : "app_event_type=";
    // A first_open gives "&app_event_type=first_open", a custom event "level_5" gives
    // "&&app_event_type=custom&app_event_name=level_5". The app's version also serves as
    // sdk_version, and the fraction of the timestamp is fixed: the time 1700000000 becomes
    // "1700000000.123456".
    const std::string url = fmt::format(
        "/pagead/conversion/app/1.0?dev_token={}&link_id={}&{}{}&rdid={}&id_type=advertisingid&lat=0"
        "&app_version={}&os_version={}&sdk_version={}&timestamp={}.123456",
        devToken_, linkId_, nameParameter, event.GetEventName(), request.advertisingId, request.appVersion,
        request.osVersion, request.appVersion, time);
    // Only a purchase carries money, with four decimals: 0.99 becomes
    // "&value=0.9900&currency_code=USD".
    return event.GetEventType() == S2S_EVENT_IN_APP_PURCHASE
               ? url + fmt::format("&value={:.4f}&currency_code=USD", event.GetEventParam1Float())
               : url;
}
