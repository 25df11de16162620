#pragma once

#include "Classes/UI/dialogs/Dialog.h"

/// Asks whether to leave the app.
class LyExitGame : public Dialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LyExitGame* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
};

class LyExitGameLoader : public SceneClassLoader<LyExitGame> {};
