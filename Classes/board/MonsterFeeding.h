#pragma once

#include "Classes/board/CandyGroup.h"

/// In a monster level, throws the first pieces of a tapped group at each monster beside it. Each piece takes
/// one life when it lands. Call it before the group is hit. Returns whether any monster took a piece.
bool doBeatMonster(const CandyGroup& group);
