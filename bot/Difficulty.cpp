#include "bot/Difficulty.h"

#include <algorithm>
#include <string_view>

#include "Classes/UI/map/MapLayout.h"

namespace bot {

namespace {

constexpr int lastLesson = 10;
constexpr int firstFullLevel = 31;
constexpr int kindPercent = 95;

struct Trait {
    const char* name;
    int winPercent;
};

// By difficulty.
constexpr Trait traits[] = {{"lessons", 100}, {"easy", 90}, {"usual", 70}, {"hard", 45}, {"finales", 35}};

/// Returns the difficulties of the levels on a page, lowest level first. Every other page of four has a hard
/// one.
std::string_view getRhythm(int page, int levels) {
    if (levels == 5)
        return "euhef";
    if (levels == 4)
        return page % 2 == 0 ? "ehef" : "euuf";
    return "euf";
}

}  // namespace

Difficulty getDifficulty(int level) {
    if (level <= lastLesson)
        return Difficulty::Lesson;
    const int page = map_layout::pageOfLevel(level);
    const int first = map_layout::firstLevelOfPage(page);
    const std::string_view rhythm = getRhythm(page, map_layout::firstLevelOfPage(page + 1) - first);
    switch (rhythm[level - first]) {
        case 'e':
            return Difficulty::Easy;
        case 'u':
            return Difficulty::Usual;
        case 'h':
            return Difficulty::Hard;
        default:
            return Difficulty::Finale;
    }
}

int getWinPercent(int level) {
    const int percent = traits[static_cast<int>(getDifficulty(level))].winPercent;
    if (level <= lastLesson || level >= firstFullLevel)
        return percent;
    return kindPercent - (kindPercent - percent) * (level - lastLesson) / (firstFullLevel - lastLesson);
}

const char* nameOf(Difficulty difficulty) {
    return traits[static_cast<int>(difficulty)].name;
}

}  // namespace bot
