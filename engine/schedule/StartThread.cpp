/*
 * Starts a detached thread, or posts another attempt to the main thread on refusal.
 */
#include "engine/schedule/StartThread.h"

#include <system_error>
#include <thread>
#include <utility>

#include "engine/app/MainThread.h"
#include "engine/base/LogOnce.h"

namespace engine {

void startThread(std::function<void()> body) {
    try {
        // Copied, not moved, because the handler needs `body` again.
        std::thread(body).detach();
    } catch (const std::system_error& error) {
        logOnce("The system refuses to start a thread for now: %s", error.what());
        performOnMainThread([body = std::move(body)] { startThread(body); });
    }
}

}  // namespace engine
