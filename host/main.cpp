#include <cstdio>
#include <cstring>

#include "Classes/game/GameApplication.h"
#include "engine/app/Application.h"
#include "engine/files/FileUtils.h"
#include "engine/java/JavaCall.h"
#include "host/JavaMachine.h"
#include "host/OffscreenPlayer.h"
#include "host/SdlAudioOutput.h"
#include "host/Window.h"

namespace {

// As an app does it: through its Java side, if there is one.
void startGame() {
    JavaMachine::start(BRISVALE_JAVA_CLASSES, BRISVALE_LIBRARY);
    engine::java::callVoid("com/brisvale/engine/EngineRenderer", "nativeStart");
    if (!engine::Application::getInstance())
        GameApplication::start();
}

// Without a display: long enough to see the game at work, with a picture at the end.
void playForAPicture(Options* options) {
    options->offscreen = true;
    if (options->shots.empty())
        options->shots.push_back({3, "brisvale.png"});
    std::puts("No display here: playing offscreen.");
}

}  // namespace

int main(int count, char** arguments) {
    if (count > 1 && std::strcmp(arguments[1], "--help") == 0) {
        std::fputs(Options::help, stdout);
        return 0;
    }
    std::optional<Options> options = Options::parse(count, arguments);
    if (!options)
        return 2;

    engine::FileUtils* const files = engine::FileUtils::getInstance();
    files->createDirectory(options->dataFolder);
    files->setOriginWritablePath(options->dataFolder + "/");
    files->setAssetRoot(options->assetFolder);
    startGame();

    if (!options->offscreen && !Window::isAvailable())
        playForAPicture(&*options);
    if (options->offscreen)
        return OffscreenPlayer::play(*options);

    SdlAudioOutput sound;
    engine::installAudioOutput(&sound);
    const int result = Window(*options).play();
    engine::installAudioOutput(nullptr);
    return result;
}
