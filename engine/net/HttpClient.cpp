#include "engine/net/HttpClient.h"

#include <utility>

#include "engine/app/Director.h"
#include "engine/schedule/Scheduler.h"

namespace engine {

HttpClient* HttpClient::getInstance() {
    static HttpClient* const client = new HttpClient;
    return client;
}

void HttpClient::send(HttpRequest request) {
    Director::getInstance()->getScheduler()->performOnMainThread([request = std::move(request)] {
        const HttpResponse response{.request = request, .body = {}, .error = "no network"};
        if (request.callback)
            request.callback(&response);
    });
}

}  // namespace engine
