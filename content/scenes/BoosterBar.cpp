#include "content/scenes/Scenes.h"

namespace content {

namespace {

// TODO: not written yet.
Scenes boosterBar() {
    Scenes scenes;
    pointRoot(scenes["IG_GameTools"], "IG_GameTools");
    return scenes;
}

const SceneSource source(boosterBar);

}  // namespace

}  // namespace content
