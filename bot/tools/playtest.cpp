// The program behind ./playtest.

#include <algorithm>
#include <cstdio>
#include <string_view>

#include "bot/Playtest.h"

int main(int count, char** arguments) {
    char** const end = arguments + count;
    if (std::find(arguments, end, std::string_view("--help")) != end) {
        std::fputs(bot::Options::help, stdout);
        return 0;
    }
    const std::optional<bot::Options> options = bot::Options::parse({arguments + 1, end});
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
