/*
 * Turns options into batches of tasks, and tasks back into the command that plans them again. The
 * two directions depend on each other: a batch holds consecutive levels of one set with one seed,
 * because the command can only name a range, a set and a seed.
 */
#include "bot/Plan.h"

#include <algorithm>

#include "engine/base/Strings.h"

namespace bot {

namespace {

using level_format::LevelSet;
using level_format::levelSets;

bool isWanted(const Options& options, const content::LevelBook& book, const LevelSet& set, int level) {
    const content::LevelSlot slot = book.findSlot(set, level);
    // Without a chosen set, a slot with an empty set name is skipped outside the first set, as a
    // repeat. Naming a set plays its repeats too.
    const bool isRepeated = slot.set.empty() && set.type != levelSets[0].type;
    if (options.set == 0 ? isRepeated : set.type != options.set)
        return false;
    // Levels with a stored measurement are left out, so a measuring run that was broken off goes
    // on where it stopped.
    if (options.mode == Mode::Measure && book.findMeasurement(slot))
        return false;
    return !options.handMadeOnly || book.isWrittenOut(slot);
}

}  // namespace

std::vector<Batch> planBatches(const Options& options, const content::LevelBook& book) {
    // A measurement plays its level many times, with seeds of its own.
    const bool measures = options.mode == Mode::Measure;
    const int tries = measures ? 1 : options.tries;
    const size_t size = measures ? 1 : options.batch;
    std::vector<Batch> batches;
    for (int attempt = 0; attempt < tries; attempt++) {
        for (const LevelSet& set : levelSets) {
            bool follows = false;
            for (int level = options.firstLevel; level <= options.lastLevel; level++) {
                const bool wanted = isWanted(options, book, set, level);
                // A gap or a full batch starts a new one. With a size of 2, levels 1 to 5 without
                // 3 give {1, 2} and {4, 5}. As follows is false at first, back() is not called on
                // an empty list.
                if (wanted && (!follows || batches.back().size() == size))
                    batches.emplace_back();
                if (wanted)
                    batches.back().push_back(
                        {.set = set.type, .level = level, .seed = options.seed + attempt});
                follows = wanted;
            }
        }
    }
    return batches;
}

// Needs at least one task. Set and seed are taken from the last one, which stands for all.
std::string formatCommand(const Options& options, std::span<const Task> tasks) {
    const Task& last = tasks.back();
    std::string command =
        engine::format("./playtest --levels %d-%d --set %d", tasks.front().level, last.level, last.set);
    if (options.mode == Mode::Measure)
        command += " --measure";
    else
        command += engine::format(" --seed %u --tries 1", last.seed);
    // Up to the default of 20 tasks fit into one batch anyway, while 25 need --batch 25 to stay in
    // one process.
    if (std::ssize(tasks) > Options().batch)
        command += engine::format(" --batch %zu", tasks.size());
    if (options.mode == Mode::Monkey)
        command += options.services ? " --monkey --services" : " --monkey";
    return options.sanitize ? command + " --sanitize" : command;
}

content::LevelSlot findSlot(const Task& task, const content::LevelBook& book) {
    const auto isOfTask = [&task](const LevelSet& set) { return set.type == task.set; };
    // The task's set must be one of levelSets, as the result of the search is used unchecked.
    return book.findSlot(*std::find_if(std::begin(levelSets), std::end(levelSets), isOfTask), task.level);
}

}  // namespace bot
