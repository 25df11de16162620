#pragma once

#include <functional>

namespace engine {

/// Runs `body` on a new thread that nobody waits for. A system that is short of memory may refuse to start
/// one; this then tries again in each frame. Any thread may call it.
void startThread(std::function<void()> body);

}  // namespace engine
