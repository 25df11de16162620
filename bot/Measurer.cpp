#include "bot/Measurer.h"

#include <algorithm>
#include <optional>

#include "bot/Difficulty.h"
#include "bot/Plan.h"
#include "bot/Player.h"

namespace bot {

namespace {

constexpr int mostVariants = 60;
constexpr int fewestMoves = 15;
constexpr int mostMoves = 45;
/// A level that is written out has no other variant, so it may be shorter.
constexpr int fewestMovesOfWritten = 10;

/// The bot's usual number of moves must lie between these for a variant to be taken.
constexpr int shortestLevel = 14;
constexpr int longestLevel = 30;
/// The plays that find that number.
constexpr int scoutingPlays = 5;
/// A level that is meant to be hard gets the longest of so many variants.
constexpr size_t variantsToCompare = 4;

/// The moves are chosen in two passes, and the second one gives the stars, too.
constexpr int playsPerPass = 24;
/// A lesson has half as many moves again as its worst play needed.
constexpr int lessonPercent = 150;

// The seeds lie far from those of ordinary runs, so that these tell how hard a level has really become.
constexpr unsigned scoutingSeed = 1000000;
constexpr unsigned unhurriedSeed = 2000000;
constexpr unsigned hurriedSeed = 3000000;

using Outcomes = std::vector<Outcome>;

/// Returns the value that so many percent of the outcomes do not exceed.
int findQuantile(const Outcomes& outcomes, int Outcome::*figure, int percent) {
    std::vector<int> values;
    for (const Outcome& outcome : outcomes)
        values.push_back(outcome.*figure);
    std::sort(values.begin(), values.end());
    return values[(values.size() * percent + 99) / 100 - 1];
}

int medianOf(const Outcomes& outcomes, int Outcome::*figure) {
    return findQuantile(outcomes, figure, 50);
}

/// The first two stars light up while the level is played, and the third with the bonus of a usual win.
std::array<int, 3> chooseStars(const Outcomes& wins) {
    constexpr int step = content::starStep;
    const int third =
        std::clamp(medianOf(wins, &Outcome::finalScore) * 9 / 10 / step, 3, content::maxStarSteps);
    const int second =
        std::clamp(medianOf(wins, &Outcome::scoreOfPlay) * 9 / 10 / step, 2, std::max(third * 4 / 5, 2));
    return {std::max(second * 2 / 5, 1) * step, second * step, third * step};
}

/// A variant that is neither over at once nor endless.
struct Candidate {
    int variant = 0;
    int usualMoves = 0;
};

class Measurer {
public:
    Measurer(Session& session, Task& task, const content::LevelBook& book)
        : session_(session),
          task_(task),
          book_(book),
          slot_(findSlot(task, book)),
          isWrittenOut_(book.isWrittenOut(slot_)) {}

    /// Returns nothing if no variant suits.
    std::optional<content::Measurement> measure() {
        if (isWrittenOut_)
            return measureVariant(0);
        for (int variant = 0; variant < mostVariants;) {
            for (const Candidate& candidate : findCandidates(&variant)) {
                if (const auto measurement = measureVariant(candidate.variant))
                    return measurement;
            }
        }
        return std::nullopt;
    }

private:
    /// Returns the next variants that are fit to play, the best one first, and moves `variant` behind them.
    std::vector<Candidate> findCandidates(int* variant) {
        const Difficulty difficulty = getDifficulty(task_.level);
        const bool isHard = difficulty == Difficulty::Hard || difficulty == Difficulty::Finale;
        std::vector<Candidate> candidates;
        while (candidates.size() < (isHard ? variantsToCompare : 1) && *variant < mostVariants) {
            const s_level_cfg draft = book_.getDraft(slot_, *variant).record;
            const int usual =
                medianOf(play(draft, mostMoves, scoutingSeed, scoutingPlays), &Outcome::movesNeeded);
            if (usual >= shortestLevel && usual <= longestLevel)
                candidates.push_back({*variant, usual});
            ++*variant;
        }
        std::stable_sort(candidates.begin(), candidates.end(),
                         [](const Candidate& a, const Candidate& b) { return a.usualMoves > b.usualMoves; });
        return candidates;
    }

    /// Returns nothing if no sensible number of moves makes the variant as hard as the level is meant to be.
    std::optional<content::Measurement> measureVariant(int variant) {
        const s_level_cfg draft = book_.getDraft(slot_, variant).record;
        const int winPercent = getWinPercent(task_.level);
        const Outcomes unhurried = play(draft, mostMoves, unhurriedSeed, playsPerPass);
        int moves = findQuantile(unhurried, &Outcome::movesNeeded, winPercent);
        if (moves > mostMoves || (!isWrittenOut_ && moves < fewestMoves))
            return std::nullopt;
        if (getDifficulty(task_.level) == Difficulty::Lesson)
            moves = std::min(moves * lessonPercent / 100, mostMoves);
        moves = std::max(moves, fewestMovesOfWritten);

        // With few moves left, the bot no longer saves its special pieces, and gets by with fewer.
        Outcomes wins = play(draft, moves, hurriedSeed, playsPerPass);
        if (getDifficulty(task_.level) != Difficulty::Lesson)
            moves = std::clamp(findQuantile(wins, &Outcome::movesNeeded, winPercent), fewestMovesOfWritten,
                               moves);
        std::erase_if(wins, [](const Outcome& outcome) { return !outcome.won; });
        if (wins.empty())
            return std::nullopt;
        return content::Measurement{.variant = variant,
                                    .moves = moves,
                                    .stars = chooseStars(wins),
                                    .fingerprint = content::fingerprintOf(draft)};
    }

    Outcomes play(s_level_cfg record, int moves, unsigned firstSeed, int count) {
        record.moveLimit = moves;
        Outcomes outcomes;
        for (int i = 0; i < count; i++)
            outcomes.push_back(playLevel(session_, task_, firstSeed + i, &record));
        return outcomes;
    }

    Session& session_;
    Task& task_;
    const content::LevelBook& book_;
    const content::LevelSlot slot_;
    const bool isWrittenOut_;
};

}  // namespace

void measureLevel(Session& session, Task& task, const content::LevelBook& book) {
    Measurer measurer(session, task, book);
    const auto measurement = measurer.measure();
    if (!measurement)
        throw Fault(book.getDraft(findSlot(task, book), 0).place +
                    ": no sensible number of moves suits the level");
    task.measurement = *measurement;
}

}  // namespace bot
