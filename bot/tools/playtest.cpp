// The program behind ./playtest.

#include <cstdio>

#include "bot/Playtest.h"

// Turns the arguments, without the program's own name, into one playtest run. The exit code is 0
// if run() returns true, 1 if it returns false or an exception arrives here, and 2 if the options
// cannot be parsed.
int main(int count, char** arguments) {
    const std::optional<bot::Options> options = bot::Options::parse({arguments + 1, arguments + count});
    if (!options)
        return 2;
    try {
        content::LevelBook book(BRISVALE_LEVELS_FOLDER);
        return bot::Playtest(*options, book, BRISVALE_PICTURES_FOLDER).run() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
