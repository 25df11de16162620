/*
 * Turns the words of the command line into Options in one pass: a word is first tried as a switch
 * that stands alone, and otherwise takes the next word as its value. The readers throw on a bad
 * name or value, and the parser turns that into a message and an empty result. A later word
 * overwrites what an earlier one has set.
 */
#include "bot/Options.h"

#include <algorithm>
#include <climits>
#include <cstdio>
#include <string>

#include "content/Script.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace bot {

namespace {

using content::toInteger;

// This limits the seed too, so that adding the number of a try stays in range: the highest seed
// with 10000 tries ends at INT_MAX - 1.
constexpr int mostTries = 10000;

bool readSwitch(const std::string& name, Options* options) {
    if (name == "--monkey" || name == "--measure")
        options->mode = name == "--monkey" ? Mode::Monkey : Mode::Measure;
    else if (name == "--hand-made")
        options->handMadeOnly = true;
    else if (name == "--services")
        options->services = true;
    else if (name == "--sanitize")
        options->sanitize = true;
    else
        return false;
    return true;
}

void readOption(const std::string& name, const std::string& value, Options* options) {
    if (name == "--levels") {
        // A single number is both front and back, so 12 plays level 12 alone. In 5-9 the first end
        // is the lower bound of the second, which rules out 9-5.
        const content::Words ends = engine::split(value, '-');
        content::require(ends.size() <= 2, "it is not a range");
        options->firstLevel = toInteger(ends.front(), 1, level_format::levelCount);
        options->lastLevel = toInteger(ends.back(), options->firstLevel, level_format::levelCount);
    } else if (name == "--set") {
        options->set = toInteger(value, 1, INT_MAX);
        const auto isMeant = [options](const level_format::LevelSet& set) {
            return set.type == options->set;
        };
        content::require(
            std::any_of(std::begin(level_format::levelSets), std::end(level_format::levelSets), isMeant),
            "there is no such set");
    } else if (name == "--seed") {
        options->seed = toInteger(value, 0, INT_MAX - mostTries);
    } else if (name == "--tries") {
        options->tries = toInteger(value, 1, mostTries);
    } else {
        content::require(name == "--batch", "there is no such option");
        options->batch = toInteger(value, 1, level_format::levelCount);
    }
}

}  // namespace

std::optional<Options> Options::parse(std::span<const char* const> arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); i++) {
        const std::string name = arguments[i];
        if (readSwitch(name, &options))
            continue;
        // An option that comes last has no word after it and gets an empty value.
        const char* const value = i + 1 < arguments.size() ? arguments[++i] : "";
        try {
            readOption(name, value, &options);
        } catch (const content::Error& error) {
            std::fprintf(stderr, "Cannot use %s %s: %s. ./playtest --help lists the options.\n", name.c_str(),
                         value, error.what());
            return std::nullopt;
        }
    }
    // This waits for the end of the loop, since --monkey may come after --services.
    if (options.services && options.mode != Mode::Monkey) {
        std::fputs("--services is for --monkey.\n", stderr);
        return std::nullopt;
    }
    return options;
}

}  // namespace bot
