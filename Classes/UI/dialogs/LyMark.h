#pragma once

#include "Classes/UI/dialogs/Dialog.h"

/// Asks the player to rate the game. Either answer opens the store page and leaves the dialog open.
class LyMark : public Dialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LyMark* Layer();

    /// Sets whether closing the dialog lets the map open the level pop-up that it has held back.
    void setCallbackEnable(bool enable) { resumesMap_ = enable; }

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    void onClose();

    bool resumesMap_ = false;
};

class LyMarkLoader : public SceneClassLoader<LyMark> {};
