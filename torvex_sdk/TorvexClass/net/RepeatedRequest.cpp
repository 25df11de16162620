#include "torvex_sdk/TorvexClass/net/RepeatedRequest.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/Trackable.h"
#include "engine/schedule/Scheduler.h"
#include "torvex_sdk/TorvexClass/net/ServerRequest.h"

namespace {

void handleResponse(const RepeatedRequest& request, const engine::HttpResponse& response) {
    std::optional<std::string> reply;
    if (response.status == 200)
        reply = request.readReply(response.body);
    if (!reply && request.retries > 0) {
        RepeatedRequest next = request;
        --next.retries;
        sendRepeatedlyLater(next);
        return;
    }
    if (!reply)
        logFailedRequest(request.url, response);
    if (request.callback)
        request.callback(reply.value_or(RepeatedRequest::networkFail));
}

}  // namespace

void sendRepeatedly(const RepeatedRequest& request) {
    engine::HttpRequest http;
    http.method = request.method;
    http.url = request.url;
    http.body = request.body;
    http.callback = [request](const engine::HttpResponse* response) { handleResponse(request, *response); };
    engine::HttpClient::getInstance()->send(std::move(http));
}

void sendRepeatedlyLater(const RepeatedRequest& request) {
    static const auto* const owner = new engine::Trackable();
    static unsigned number = 0;
    engine::mainScheduler().schedule([request](float) { sendRepeatedly(request); }, owner,
                                     static_cast<float>(request.delaySeconds), 0, 0, false,
                                     std::to_string(number++));
}
