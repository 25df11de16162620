// build_levels SOURCE_FOLDER OUTPUT_FOLDER
// Packs the levels into the two blobs of every level set.

#include <cstdio>
#include <map>

#include "Classes/board/level/LevelEncoder.h"
#include "content/Script.h"
#include "content/levels/LevelBook.h"

using namespace content;

namespace {

/// `made` keeps the levels from set to set, since most are the same in all.
LevelBlobs pack(const LevelBook& book, const level_format::LevelSet& set,
                std::map<LevelSlot, LevelSource>& made) {
    // Levels are appended in ascending order from number 1, so their order in the blobs follows
    // their numbers.
    LevelBlobs blobs;
    for (int number = 1; number <= level_format::levelCount; number++) {
        const LevelSlot slot = book.findSlot(set, number);
        // A slot's level is built the first time that a set asks for it, and later sets reuse it.
        if (!made.contains(slot))
            made[slot] = book.getLevel(slot);
        // Errors from packing are given the place of the level's source.
        at(made[slot].place, [&] {
            require(blobs.append(made[slot].record),
                    "a grid has more than 63 different values, or the level set is too large for its index");
        });
    }
    return blobs;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        require(argc == 3, "usage: build_levels SOURCE_FOLDER OUTPUT_FOLDER");
        const LevelBook book(argv[1]);
        const std::string folder = std::string(argv[2]) + "/";
        // Declared outside the loop so that it outlives a single set.
        std::map<LevelSlot, LevelSource> made;
        for (const level_format::LevelSet& set : level_format::levelSets) {
            const LevelBlobs blobs = pack(book, set, made);
            // Files are written set by set, so an error in a later set leaves the files of the
            // earlier ones in place.
            writeFile(folder + set.dataFile(), {blobs.data.begin(), blobs.data.end()});
            writeFile(folder + set.indexFile(), {blobs.index.begin(), blobs.index.end()});
        }
    } catch (const std::exception& error) {
        // Any failure ends up here, and the exit code 1 tells the caller.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
