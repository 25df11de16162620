// build_levels OUTPUT_FOLDER FILE...
// Packs the levels of the files into the two blobs of every level set.

#include <cstdio>
#include <map>

#include "Classes/board/level/LevelFormat.h"
#include "content/Script.h"
#include "content/levels/LevelEncoder.h"
#include "content/levels/LevelText.h"

using namespace content;

namespace {

/// The levels that were written for one set, or for all of them, by number.
using Written = std::map<int, LevelSource>;
/// By the suffix of the set's files. The levels for all sets have none.
using Sets = std::map<std::string, Written>;

void addLevels(const std::string& file, Sets& sets) {
    for (const LevelSource& level : parseLevels(readFile(file), file)) {
        if (level.record.goals[0] == LevelGoal())
            throw Error(level.place + ": the level has no goal");
        for (const auto& [set, number] : level.slots) {
            const auto [entry, isNew] = sets[set.empty() ? "" : "_" + set].emplace(number, level);
            if (!isNew)
                throw Error(level.place + ": the level's number is taken by " + entry->second.place);
        }
    }
}

/// A number for which no level was written repeats one of those that all sets share.
const LevelSource& findLevel(const Written& own, const Written& shared, int number) {
    for (const Written* const levels : {&own, &shared}) {
        if (const auto found = levels->find(number); found != levels->end())
            return found->second;
    }
    if (shared.empty())
        throw Error("there is no level " + std::to_string(number));
    return std::next(shared.begin(), (number - 1) % std::ssize(shared))->second;
}

LevelBlobs pack(const Written& own, const Written& shared) {
    LevelBlobs blobs;
    for (int number = 1; number <= level_format::levelCount; number++) {
        const LevelSource& level = findLevel(own, shared, number);
        s_level_cfg record = level.record;
        record.level = number;
        try {
            blobs.append(record);
        } catch (const Error& error) {
            throw Error(level.place + ": " + error.what());
        }
    }
    return blobs;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc < 3)
            throw Error("usage: build_levels OUTPUT_FOLDER FILE...");
        const std::string folder = std::string(argv[1]) + "/";
        Sets sets;
        for (int i = 2; i < argc; i++)
            addLevels(argv[i], sets);
        for (const level_format::LevelSet& set : level_format::levelSets) {
            const LevelBlobs blobs = pack(sets[set.suffix], sets[""]);
            writeFile(folder + set.dataFile(), {blobs.data.begin(), blobs.data.end()});
            writeFile(folder + set.indexFile(), {blobs.index.begin(), blobs.index.end()});
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
