/*
 * Turns the command line into an Options object. parse() pairs each name except --offscreen with
 * the argument after it, and readOption() writes the value straight into the options before
 * judging it. A rejected value can therefore leave a partial entry behind, which parse() drops by
 * returning nullopt. chooseProgress() runs after the loop, so the order of the options does not
 * matter.
 */
#include "host/Options.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

namespace {

// How long a tap holds the finger down: a few frames, as a person would.
constexpr float tapSeconds = 0.08f;
constexpr float dragSeconds = 0.3f;

std::string defaultDataFolder() {
    const char* const data = std::getenv("XDG_DATA_HOME");
    const char* const home = std::getenv("HOME");
    // An empty XDG_DATA_HOME counts as unset.
    if (data && *data)
        return std::string(data) + "/brisvale";
    return home ? std::string(home) + "/.local/share/brisvale" : "/tmp/brisvale";
}

bool readOption(const std::string& name, const char* value, Options* options) {
    int end = 0;
    // %n stores how many characters were read, so this rejects leftovers: "540x960" sets end to 7,
    // the terminator, while "540x960px" stops at the p.
    const auto complete = [&](int read, int wanted) { return read == wanted && value[end] == '\0'; };

    if (name == "--size")
        return complete(std::sscanf(value, "%dx%d%n", &options->width, &options->height, &end), 2) &&
               options->width > 0 && options->height > 0;
    if (name == "--notch") {
        auto& [notch, gestureBar] = options->edges;
        return complete(std::sscanf(value, "%f,%f%n", &notch, &gestureBar, &end), 2) && notch >= 0 &&
               gestureBar >= 0;
    }
    if (name == "--seconds")
        return complete(std::sscanf(value, "%f%n", &options->seconds, &end), 1) && options->seconds > 0;
    if (name == "--level" || name == "--set") {
        // Zero is refused because it means that the option was not given.
        int& number = name == "--level" ? options->level : options->levelSet;
        return complete(std::sscanf(value, "%d%n", &number, &end), 1) && number > 0;
    }
    if (name == "--seed")
        return complete(std::sscanf(value, "%u%n", &options->seed.emplace(), &end), 1);
    if (name == "--data" || name == "--assets") {
        (name == "--data" ? options->dataFolder : options->assets) = value;
        return *value != '\0';
    }
    if (name == "--tap") {
        float x = 0, y = 0, seconds = 0;
        const int read = std::sscanf(value, "%f,%f@%f%n", &x, &y, &seconds, &end);
        options->touches.push_back({x, y, x, y, seconds, tapSeconds});
        return complete(read, 3);
    }
    if (name == "--drag") {
        ScriptedTouch& drag = options->touches.emplace_back(ScriptedTouch{.duration = dragSeconds});
        // For "10,20:30,40@2", five numbers are read, the first %n sets end to 13 and the duration
        // keeps its default. With "+0.5" added, six are read and the second %n moves end to 17. A
        // bare "+" leaves end at 13, so complete() fails.
        const int read = std::sscanf(value, "%f,%f:%f,%f@%f%n+%f%n", &drag.fromX, &drag.fromY, &drag.toX,
                                     &drag.toY, &drag.seconds, &end, &drag.duration, &end);
        // Script::play() divides by the duration, so it must not be zero.
        return (complete(read, 5) || complete(read, 6)) && drag.duration > 0;
    }
    if (name == "--back")
        return complete(std::sscanf(value, "%f%n", &options->backKeys.emplace_back(), &end), 1);
    if (name == "--shot") {
        ScriptedShot& shot = options->shots.emplace_back();
        // A missing colon still yields one number but leaves end at 0. "2:a.png" sets it to 2,
        // where the file name starts.
        if (std::sscanf(value, "%f:%n", &shot.seconds, &end) != 1 || end == 0)
            return false;
        shot.file = value + end;
        return !shot.file.empty();
    }
    return false;
}

/// Fills in the defaults for either real or temporary progress. Returns false if both were asked for.
bool chooseProgress(Options* options) {
    if (options->level == 0 && options->levelSet == 0) {
        if (options->dataFolder.empty())
            options->dataFolder = defaultDataFolder();
        return true;
    }
    if (!options->dataFolder.empty()) {
        std::fputs("--level and --set use a temporary folder, so they cannot be combined with --data.\n",
                   stderr);
        return false;
    }
    // --level 12 alone means set 1, and --set 3 alone means level 1.
    options->level = std::max(options->level, 1);
    options->levelSet = std::max(options->levelSet, 1);
    return true;
}

}  // namespace

std::optional<Options> Options::parse(int count, char** arguments) {
    Options options;
    options.assets = BRISVALE_CONTENT_FOLDER;
    for (int i = 1; i < count; i++) {
        const std::string name = arguments[i];
        if (name == "--offscreen") {
            options.offscreen = true;
            continue;
        }
        // A name at the end of the line gets an empty value, which no option accepts.
        const char* const value = i + 1 < count ? arguments[++i] : "";
        if (!readOption(name, value, &options)) {
            std::fprintf(stderr, "Cannot use %s %s. ./run --help lists the options.\n", name.c_str(), value);
            return std::nullopt;
        }
    }
    return chooseProgress(&options) ? std::optional(options) : std::nullopt;
}
