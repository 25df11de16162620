#pragma once

namespace bot {

/// How hard a level is meant to be.
enum class Difficulty { Lesson, Easy, Usual, Hard, Finale };

/// The first levels are lessons. After them, each page of the map ends with a finale, and an easy level
/// follows each hard one and each finale.
Difficulty getDifficulty(int level);

/// Returns how many of a hundred tries the bot should win. The levels after the lessons begin kindly, and
/// take some twenty levels to become as hard as later ones.
int getWinPercent(int level);

const char* nameOf(Difficulty difficulty);

}  // namespace bot
