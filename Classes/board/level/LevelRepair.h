#pragma once

#include <string>
#include <vector>

#include "Classes/board/level/LevelRecord.h"

/// Removes from a record what the game could not play, and returns a line for each kind of thing that it
/// found. A sound record stays as it is. Afterwards:
///
/// - every goal is of a kind for which something counts, and coins are wanted in threes;
/// - every piece and every entry of a rule has a type up to 62, a colour up to 7 and a data word from 0 to
///   LevelPiece::maxData;
/// - every rule has an index below spawnRuleCount, and every spawn cell lies within the board;
/// - every portal has a cell at both ends, and none leads pieces round in a circle.
std::vector<std::string> repairLevel(s_level_cfg& record);

/// Returns whether the record has no goal that is still to be met, nor one of paper that soap will lay. Such
/// a level could never be won, or would be won at once, so it gets an easy goal: a candy of one colour for
/// each move, or a single group of the board's own candies if no new ones come in.
bool addMissingGoal(s_level_cfg& record);
