#include "host/Options.h"

#include <cstdio>
#include <cstdlib>
#include <cstring>

const char* const Options::help = R"(./run [option...]

  --size WxH        window or picture size in pixels (540x960; 640x1136 offscreen)
  --data FOLDER     where settings and progress are kept (~/.local/share/brisvale)
  --assets PATH     play other content than the build's own: a folder, or a zip archive with a folder assets/
  --offscreen       play without a window, in steps of 1/60 second, as fast as it goes
  --tap X,Y@T       tap after T seconds, in pixels from the upper left corner
  --shot T:FILE     save a PNG picture after T seconds
  --seconds T       end after T seconds

--tap and --shot may be given several times. Offscreen the game ends with the last of them unless --seconds says
otherwise. Example: ./run --offscreen --size 1080x1920 --tap 320,500@1.0 --shot 2.5:out.png
)";

namespace {

std::string defaultDataFolder() {
    const char* const data = std::getenv("XDG_DATA_HOME");
    const char* const home = std::getenv("HOME");
    if (data && *data)
        return std::string(data) + "/brisvale";
    return home ? std::string(home) + "/.local/share/brisvale" : "/tmp/brisvale";
}

bool readOption(const std::string& name, const char* value, Options* options) {
    int end = 0;
    const auto complete = [&](int read, int wanted) { return read == wanted && value[end] == '\0'; };

    if (name == "--size")
        return complete(std::sscanf(value, "%dx%d%n", &options->width, &options->height, &end), 2) &&
               options->width > 0 && options->height > 0;
    if (name == "--seconds")
        return complete(std::sscanf(value, "%f%n", &options->seconds, &end), 1) && options->seconds > 0;
    if (name == "--data" || name == "--assets") {
        (name == "--data" ? options->dataFolder : options->assets) = value;
        return *value != '\0';
    }
    if (name == "--tap") {
        ScriptedTap& tap = options->taps.emplace_back();
        return complete(std::sscanf(value, "%f,%f@%f%n", &tap.x, &tap.y, &tap.seconds, &end), 3);
    }
    if (name == "--shot") {
        ScriptedShot& shot = options->shots.emplace_back();
        if (std::sscanf(value, "%f:%n", &shot.seconds, &end) != 1 || end == 0)
            return false;
        shot.file = value + end;
        return !shot.file.empty();
    }
    return false;
}

}  // namespace

std::optional<Options> Options::parse(int count, char** arguments) {
    Options options;
    options.dataFolder = defaultDataFolder();
    options.assets = BRISVALE_CONTENT_FOLDER;
    for (int i = 1; i < count; i++) {
        const std::string name = arguments[i];
        if (name == "--offscreen") {
            options.offscreen = true;
            continue;
        }
        const char* const value = i + 1 < count ? arguments[++i] : "";
        if (!readOption(name, value, &options)) {
            std::fprintf(stderr, "Cannot use %s %s. ./run --help lists the options.\n", name.c_str(), value);
            return std::nullopt;
        }
    }
    return options;
}
