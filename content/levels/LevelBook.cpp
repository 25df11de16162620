/*
 * Gathers the levels of a folder and answers for each slot with a written level or one made from a
 * pattern. The constructor reads all sources and then deals a pattern to each number that lacks a
 * shared written level. getDraft() builds the level, and getLevel() adds the measured moves and
 * stars if findMeasurement() still accepts them.
 */
#include "content/levels/LevelBook.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "content/levels/Dice.h"
#include "content/levels/LevelWriter.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace content {

LevelBook::LevelBook(const std::string& folder)
    : measurementsFile_(folder + "/measured.txt"),
      patterns_(readPatterns(folder + "/patterns.txt")),
      fillings_(readFillings(folder + "/fillings.txt")),
      measurements_(readMeasurements(measurementsFile_)) {
    // A directory lists its files in no particular order. The set sorts them, so that an error
    // about a number used twice names the same place on each run.
    const std::set<std::filesystem::path> files(std::filesystem::directory_iterator(folder), {});
    for (const std::filesystem::path& file : files) {
        if (file.extension() == ".levels")
            readLevels(file);
    }
    // Must follow the reading of all levels, because numbers that are written out get no pattern.
    dealPatterns(folder + "/level_types.txt");
}

void LevelBook::readLevels(const std::string& file) {
    for (const LevelSource& level : parseLevels(readFile(file), file)) {
        require(level.record.goals[0] != LevelGoal(), level.place + ": the level has no goal");
        for (const LevelSlot& slot : level.slots) {
            const auto [entry, isNew] = written_.emplace(slot, level);
            require(isNew, level.place + ": the level's number is taken by " + entry->second.place);
            // One text can fill several slots, but its record carries the number of the first, so
            // each copy gets its own.
            entry->second.record.level = slot.number;
        }
    }
}

// A pattern rests until half of the others of its kind have had a turn, so that neighbours on the map differ.
void LevelBook::dealPatterns(const std::string& kindsFile) {
    const Words kinds = splitWords(readFile(kindsFile));
    require(kinds.size() == level_format::levelCount, kindsFile + ":1: there is not one kind for each level");
    // 0 means not used yet, as level numbers start at 1.
    std::vector<int> lastUse(patterns_.size());
    for (int number = 1; number <= level_format::levelCount; number++) {
        if (isWrittenOut({"", number}))
            continue;
        std::vector<size_t> fitting;
        for (size_t i = 0; i < patterns_.size(); i++) {
            if (patterns_[i].from <= number && kinds[number - 1] == std::to_string(int(patterns_[i].kind)))
                fitting.push_back(i);
        }
        require(!fitting.empty(),
                engine::format("%s:1: no pattern fits level %d", kindsFile.c_str(), number));
        // The seed is the level's number, so the order is the same on each run. More tickets make
        // an early place likelier.
        fitting = Dice(std::to_string(number))
                      .shuffle(
                          fitting, [this](size_t i) { return patterns_[i].name; },
                          [&](size_t i) { return countTickets(patterns_[i].from, number); });
        const auto isRested = [&](size_t i) {
            const auto isUsedEarlier = [&](size_t other) { return lastUse[other] < lastUse[i]; };
            // Of four patterns last used at 3, 8, 5 and 9, those at 3 and 5 are rested, as fewer
            // than two others were used before them. The one unused for longest has a count of 0,
            // so the search below always finds one.
            return 2 * std::count_if(fitting.begin(), fitting.end(), isUsedEarlier) < std::ssize(fitting);
        };
        const size_t chosen = *std::find_if(fitting.begin(), fitting.end(), isRested);
        patternOf_[number] = chosen;
        lastUse[chosen] = number;
    }
}

LevelSlot LevelBook::findSlot(const level_format::LevelSet& set, int number) const {
    const LevelSlot own{replaceAll(set.suffix, "_", ""), number};
    return isWrittenOut(own) ? own : LevelSlot{"", number};
}

LevelSource LevelBook::getLevel(const LevelSlot& slot) const {
    const std::optional<Measurement> measurement = findMeasurement(slot);
    LevelSource level = getDraft(slot, measurement ? measurement->variant : 0);
    if (measurement) {
        level.record.moveLimit = measurement->moves;
        level.record.scoreTargets = measurement->stars;
    }
    return level;
}

LevelSource LevelBook::getDraft(const LevelSlot& slot, int variant) const {
    if (isWrittenOut(slot))
        return written_.at(slot);
    // Throws for a number that has no pattern, which is why slots must come from findSlot().
    const Pattern& pattern = patterns_[patternOf_.at(slot.number)];
    LevelSource level;
    at(pattern.place, [&] {
        const std::string text = writeLevel(pattern, fillings_, slot.number, variant);
        level = parseLevels(text, "level " + slot.getName()).front();
    });
    // Replaces the place within the generated text, which would lead a reader to no file.
    level.place = pattern.place;
    return level;
}

std::optional<Measurement> LevelBook::findMeasurement(const LevelSlot& slot) const {
    const auto row = measurements_.find(slot);
    if (row == measurements_.end() ||
        row->second.fingerprint != fingerprintOf(getDraft(slot, row->second.variant).record))
        return std::nullopt;
    return row->second;
}

void LevelBook::save(const Measurements& measurements) {
    // Rows of other slots stay in the table, even outdated ones.
    for (const auto& [slot, measurement] : measurements)
        measurements_[slot] = measurement;
    writeMeasurements(measurementsFile_, measurements_);
}

}  // namespace content
