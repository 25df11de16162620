// The program behind ./playtest.

#include <cstdio>
#include <cstring>

#include "bot/Playtest.h"

int main(int count, char** arguments) {
    if (count == 2 && std::strcmp(arguments[1], "--help") == 0) {
        std::fputs(bot::Options::help, stdout);
        return 0;
    }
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
