#include <cstdio>

#include "host/GameLibrary.h"
#include "host/OffscreenPlayer.h"
#include "host/Speaker.h"
#include "host/TrialProgress.h"
#include "host/Window.h"

namespace {

// Switches to offscreen mode when there is no display. Unless screenshots were requested, runs long enough to
// show the game working and takes one at the end.
void playForAPicture(Options* options) {
    options->offscreen = true;
    if (options->shots.empty())
        options->shots.push_back({5, "brisvale.png"});
    std::puts("No display here: playing offscreen.");
}

}  // namespace

int main(int count, char** arguments) {
    std::optional<Options> options = Options::parse(count, arguments);
    if (!options)
        return 2;

    const std::optional<std::string> dataFolder =
        options->level > 0 ? createTrialProgress(options->level, options->levelSet) : options->dataFolder;
    if (!dataFolder || !GameLibrary::start(*dataFolder, options->assets))
        return 1;

    if (!options->offscreen && !Window::isAvailable())
        playForAPicture(&*options);
    if (options->offscreen)
        return OffscreenPlayer::play(*options);

    const Speaker speaker;
    return Window(*options).play();
}
