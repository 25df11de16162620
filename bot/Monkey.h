#pragma once

#include "bot/Session.h"

namespace bot {

/// Starts the game for a player who has reached the task's level, and lets a monkey loose on it until that
/// has been in a level and left it again. It taps and drags anywhere, presses any button and the back key,
/// uses boosters, watches ads, and switches to other apps, mostly without waiting for anything. The levels
/// that it plays are counted in the task. Throws a Fault if something is wrong.
void playAsMonkey(Session& session, Task& task);

}  // namespace bot
