/*
 * Derives a level's difficulty from its place on its map page, and the bot's win rate from that
 * difficulty. The win rate is eased for the levels between the lessons and level 31.
 */
#include "bot/Difficulty.h"

#include <span>

#include "Classes/UI/map/MapLayout.h"

namespace bot {

namespace {

constexpr int lastLesson = 10;
constexpr int firstFullLevel = 31;
constexpr int kindPercent = 95;

// The rows of traits are looked up by the enum's value, so they must keep its order.
struct Trait {
    const char* name;
    int winPercent;
};

// By difficulty.
constexpr Trait traits[] = {{"lessons", 100}, {"easy", 90}, {"usual", 70}, {"hard", 45}, {"finales", 35}};

// The levels on a page of the map, from the lowest.
using enum Difficulty;
constexpr Difficulty threeLevels[] = {Easy, Usual, Finale};
constexpr Difficulty fourLevels[] = {Easy, Usual, Usual, Finale};
constexpr Difficulty fourLevelsWithAHardOne[] = {Easy, Hard, Easy, Finale};
constexpr Difficulty fiveLevels[] = {Easy, Usual, Hard, Easy, Finale};

// Any count other than 3 or 5 is treated as four levels. Of those pages, the even ones have the
// hard level.
std::span<const Difficulty> getLevelsOfPage(int page, int count) {
    if (count == 5)
        return fiveLevels;
    if (count == 3)
        return threeLevels;
    return page % 2 == 0 ? fourLevelsWithAHardOne : fourLevels;
}

}  // namespace

Difficulty getDifficulty(int level) {
    if (level <= lastLesson)
        return Difficulty::Lesson;
    const int page = map_layout::pageOfLevel(level);
    const int first = map_layout::firstLevelOfPage(page);
    // The next page's first level minus this one's gives the count.
    return getLevelsOfPage(page, map_layout::firstLevelOfPage(page + 1) - first)[level - first];
}

int getWinPercent(int level) {
    const int percent = traits[static_cast<int>(getDifficulty(level))].winPercent;
    if (level <= lastLesson || level >= firstFullLevel)
        return percent;
    // At level 20, a usual level gets 95 - 25 * 10 / 21 = 84, with the division rounded down.
    return kindPercent - (kindPercent - percent) * (level - lastLesson) / (firstFullLevel - lastLesson);
}

const char* nameOf(Difficulty difficulty) {
    return traits[static_cast<int>(difficulty)].name;
}

}  // namespace bot
