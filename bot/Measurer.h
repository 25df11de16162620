#pragma once

#include "bot/Session.h"
#include "content/levels/LevelBook.h"

namespace bot {

/// Plays the task's level until it knows the moves and the star scores for it, and enters them in the task.
/// Of the variants of a pattern it takes one that is neither over at once nor endless. Throws a Fault if
/// something is wrong, or if no sensible number of moves makes the level as hard as it is meant to be.
void measureLevel(Session& session, Task& task, const content::LevelBook& book);

}  // namespace bot
