#include "bot/Measurer.h"

#include <algorithm>
#include <optional>

#include "bot/Plan.h"
#include "bot/Player.h"

namespace bot {

namespace {

constexpr int mostVariants = 60;
constexpr int fewestMoves = 15;
constexpr int mostMoves = 45;

/// The bot's usual number of moves must lie between these for a variant to be taken.
constexpr int shortestLevel = 11;
constexpr int longestLevel = 28;
/// The plays that find that number. Their seeds lie far from those of ordinary runs.
constexpr int scoutingPlays = 5;
constexpr unsigned scoutingSeed = 1000000;

/// How hard a level is meant to be.
struct Difficulty {
    /// The moves that it starts from, in percent of the bot's usual number.
    int slackPercent;
    /// They are raised until the bot loses no more than `losses` of `plays`, with the seeds from 1 on.
    int losses;
    int plays = 10;
};

/// The first levels cannot really be lost. After that a hard level is followed by an easy one.
Difficulty getDifficulty(int level) {
    constexpr Difficulty lesson{220, 0, 60}, easy{160, 0}, usual{140, 1}, hard{125, 4, 20};
    constexpr Difficulty rhythm[] = {hard, easy, usual, usual, usual, hard, easy, usual, easy, usual};
    if (level <= 10)
        return lesson;
    return level < 30 ? easy : rhythm[level % std::size(rhythm)];
}

int medianOf(const std::vector<Outcome>& outcomes, int Outcome::*figure) {
    std::vector<int> values;
    for (const Outcome& outcome : outcomes)
        values.push_back(outcome.*figure);
    std::sort(values.begin(), values.end());
    return values[values.size() / 2];
}

/// The first two stars light up while the level is played, and the third with the bonus of a usual win.
std::array<int, 3> chooseStars(const std::vector<Outcome>& wins) {
    constexpr int step = content::starStep;
    const int third =
        std::clamp(medianOf(wins, &Outcome::finalScore) * 9 / 10 / step, 3, content::maxStarSteps);
    const int second =
        std::clamp(medianOf(wins, &Outcome::scoreOfPlay) * 9 / 10 / step, 2, std::max(third * 4 / 5, 2));
    return {std::max(second * 2 / 5, 1) * step, second * step, third * step};
}

class Measurer {
public:
    Measurer(Session& session, Task& task, const s_level_cfg& draft)
        : session_(session), task_(task), record_(draft) {}

    /// Returns nothing if the level is too hard or, for a choosy caller, too short or too long.
    std::optional<content::Measurement> measure(bool choosy) {
        const std::vector<Outcome> scouted = play(mostMoves, scoutingSeed, scoutingPlays, 1);
        if (scouted.empty())
            return std::nullopt;
        const int usual = medianOf(scouted, &Outcome::movesMade);
        if (choosy && (usual < shortestLevel || usual > longestLevel))
            return std::nullopt;

        const Difficulty difficulty = getDifficulty(task_.level);
        int moves = std::clamp(usual * difficulty.slackPercent / 100, fewestMoves, mostMoves);
        for (; moves <= mostMoves; moves += 1 + moves / 10) {
            if (const std::vector<Outcome> wins = play(moves, 1, difficulty.plays, difficulty.losses);
                !wins.empty())
                return content::Measurement{.moves = moves, .stars = chooseStars(wins)};
        }
        return std::nullopt;
    }

private:
    /// Returns the plays that were won, or none as soon as more than `losses` are lost.
    std::vector<Outcome> play(int moves, unsigned firstSeed, int count, int losses) {
        record_.moveLimit = moves;
        std::vector<Outcome> wins;
        for (int i = 0; i < count; i++) {
            if (const Outcome outcome = playLevel(session_, task_, firstSeed + i, &record_); outcome.won)
                wins.push_back(outcome);
            else if (--losses < 0)
                return {};
        }
        return wins;
    }

    Session& session_;
    Task& task_;
    s_level_cfg record_;
};

}  // namespace

void measureLevel(Session& session, Task& task, const content::LevelBook& book) {
    const content::LevelSlot slot = findSlot(task, book);
    const bool hasVariants = !book.isWrittenOut(slot);
    for (int variant = 0; variant < (hasVariants ? mostVariants : 1); variant++) {
        const s_level_cfg draft = book.getDraft(slot, variant).record;
        if (const auto measurement = Measurer(session, task, draft).measure(hasVariants)) {
            task.measurement = *measurement;
            task.measurement.variant = variant;
            task.measurement.fingerprint = content::fingerprintOf(draft);
            return;
        }
    }
    throw Fault(book.getDraft(slot, 0).place + ": no sensible number of moves suits the level");
}

}  // namespace bot
