#pragma once

#include <string>

#include "Classes/board/level/LevelFormat.h"
#include "tests/tools/TemporaryFolder.h"

/// The sources of a small LevelBook, in which all levels have the same pattern. A test writes its own levels
/// into the folder.
class LevelSources : public TemporaryFolder {
public:
    LevelSources() {
        std::string kinds;
        for (int number = 1; number <= level_format::levelCount; number++)
            kinds += "1 ";
        write("level_types.txt", kinds);
        write("measured.txt", "");
        write("patterns.txt", "pattern row normal 1 wall\n? ? ?\n1 1 1");
        write("fillings.txt", "C 1 wall goals: $n crate");
    }
};
