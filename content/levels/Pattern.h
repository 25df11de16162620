#pragma once

// The patterns that most levels are made from, and what fills them. FORMAT.md describes their files.

#include <string>
#include <vector>

#include "content/Script.h"

namespace content {

/// What a level is about, as level_types.txt numbers it.
enum class LevelKind { Normal = 1, Animal = 2, Monster = 3 };

/// A board with numbered zones.
struct Pattern {
    struct Zone {
        std::string role;
        /// Half of the levels have ordinary candies there.
        bool optional = false;
    };

    std::string name;
    LevelKind kind = LevelKind::Normal;
    /// The first level that may use it.
    int from = 0;
    /// The zones 1, 2 and so on.
    std::vector<Zone> zones;
    std::vector<Words> rows;
    /// Lines that go into the level's text as they are.
    Words lines;
    /// "FILE:LINE", for error messages.
    std::string place;
};

/// Something that a zone can be filled with.
struct Filling {
    /// The first level that may use it.
    int from = 0;
    Words roles;
    /// The piece, and then the words of the level's lines. Neither has been expanded.
    Words words;
    std::string place;
};

/// These throw an Error that begins with "FILE:LINE: " at the first mistake.
std::vector<Pattern> readPatterns(const std::string& file);
std::vector<Filling> readFillings(const std::string& file);

/// Joins the words with spaces.
std::string joinWords(const Words& words);

}  // namespace content
