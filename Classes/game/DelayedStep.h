#pragma once

#include <functional>
#include <string_view>

#include "engine/schedule/Scheduler.h"

/// Runs `step` once after `delay` seconds, unless `owner` is destroyed first. It replaces a step of the owner
/// that is pending under the same key, and may capture the owner.
void runAfter(engine::TimerTarget owner, float delay, std::string_view key, std::function<void()> step);
