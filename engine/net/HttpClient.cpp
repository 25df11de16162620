/*
 * Sends each request as one heap object that passes from the main thread to a transfer thread and
 * back. The transfer thread fills in the result and the body before it queues the report, so the
 * two threads do not use the object at the same time and it needs no lock.
 */
#include "engine/net/HttpClient.h"

#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/net/HttpTransfer.h"
#include "engine/net/TransferThreads.h"

namespace engine {
namespace {

/// A request on its way. It is created and destroyed on the main thread, because the callback may hold engine
/// objects.
struct Call {
    HttpRequest request;
    HttpTransfer::Result result = {};
    std::string body = {};

    void perform() {
        HttpTransfer transfer;
        result = transfer.run(request, [this](std::string_view part, uint64_t /*size*/, int /*status*/) {
            body += part;
            return true;
        });
        // Parts may have arrived before the transfer failed, and the response must not pass on
        // half a content.
        if (result.status < 0)
            body.clear();
        // This runs before the report is queued, so the status comes ahead of the response.
        if (request.statusCallback)
            request.statusCallback(result.status);
    }

    void report() {
        if (!result.error.empty() && !request.tag.empty())
            log("http: %s: %s", request.tag.c_str(), result.error.c_str());
        if (!request.callback)
            return;
        const HttpResponse response{.succeeded = result.status >= 0,
                                    .status = result.status,
                                    .body = std::move(body),
                                    .error = result.error};
        request.callback(&response);
    }
};

}  // namespace

HttpClient* HttpClient::getInstance() {
    static HttpClient* const client = new HttpClient;
    return client;
}

void HttpClient::send(HttpRequest request) {
    auto* const call = new Call{std::move(request)};
    TransferThreads::getInstance()->run([call] {
        call->perform();
        performOnMainThread([call] {
            call->report();
            delete call;
        });
    });
}

}  // namespace engine
