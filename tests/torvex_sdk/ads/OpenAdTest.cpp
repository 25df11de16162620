#include "torvex_sdk/TorvexClass/Classes_Ad/OpenAd.h"

#include <gtest/gtest.h>

#include <map>
#include <string>

namespace ad {
namespace {

constexpr void (OpenAd::*reports[])() = {&OpenAd::onAsked,       &OpenAd::onOpened, &OpenAd::onRewarded,
                                         &OpenAd::onOverdue,     &OpenAd::onEnded,  &OpenAd::onUncovered,
                                         &OpenAd::onOtherOpened, &OpenAd::onReturn};

struct Phase {
    const char* name;
    /// Whether the ad is awaited, open, in view and overdue, covers the game, and silences the next return.
    const char* answers;
    /// The phase that follows each of the reports.
    const char* next[std::size(reports)];
};

// clang-format off
constexpr Phase phases[] = {
    //                    asked     opened    rewarded  overdue   ended     uncovered other     return
    {"none",  "------", {"asked",  "none",   "none",   "none",   "none",   "none",   "other",  "none"}},
    {"other", "----CS", {"asked",  "other",  "other",  "other",  "none",   "none",   "other",  "none"}},
    {"asked", "A---CS", {"asked",  "open",   "paid",   "late",   "none",   "asked",  "asked",  "asked"}},
    {"late",  "---L-S", {"asked",  "open",   "paid",   "late",   "none",   "late",   "late",   "late*"}},
    {"open",  "AOV-CS", {"asked",  "open",   "paid",   "open",   "none",   "none",   "open",   "open*"}},
    {"paid",  "-OV--S", {"asked",  "paid",   "paid",   "paid",   "none",   "none",   "paid",   "paid*"}},
    // The player has been back in the game since.
    {"late*", "---L--", {"asked",  "open",   "paid*",  "late*",  "none",   "late*",  "late",   "late*"}},
    {"open*", "AO----", {"asked",  "open",   "paid*",  "open*",  "none",   "none",   "open",   "open*"}},
    {"paid*", "-O----", {"asked",  "paid*",  "paid*",  "paid*",  "none",   "none",   "paid",   "paid*"}},
};
// clang-format on

std::string answersOf(const OpenAd& ad) {
    return {ad.isAwaited() ? 'A' : '-', ad.isOpen() ? 'O' : '-',     ad.isOnScreen() ? 'V' : '-',
            ad.isOverdue() ? 'L' : '-', ad.coversGame() ? 'C' : '-', ad.silencesReturn() ? 'S' : '-'};
}

TEST(OpenAdTest, EachReportLeadsToTheNextPhase) {
    std::map<std::string, OpenAd> examples{{"none", OpenAd()}};
    std::map<std::string, std::string> answers;
    for (const Phase& phase : phases)
        answers[phase.name] = phase.answers;
    for (const Phase& phase : phases) {
        ASSERT_TRUE(examples.contains(phase.name)) << phase.name;
        for (size_t i = 0; i < std::size(reports); i++) {
            OpenAd ad = examples[phase.name];
            (ad.*reports[i])();
            EXPECT_EQ(answersOf(ad), answers[phase.next[i]]) << phase.name << ", report " << i;
            examples.emplace(phase.next[i], ad);
        }
    }
}

}  // namespace
}  // namespace ad
