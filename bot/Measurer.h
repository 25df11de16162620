#pragma once

#include "bot/Session.h"
#include "content/levels/LevelBook.h"

namespace bot {

/// Plays the task's level until it knows the moves and the star scores for it, and enters them in the task.
/// Of the variants of a pattern it takes the first that is neither over at once nor endless. Throws a Fault
/// if something is wrong, or if the level cannot be won often enough with a sensible number of moves.
void measureLevel(Session& session, Task& task, const content::LevelBook& book);

}  // namespace bot
