#pragma once

#include "Classes/UI/dialogs/ResultDialog.h"

/// Tells the player that the level is lost, and offers another try.
class LyGameLose : public ResultDialog {
public:
    /// Creates the dialog, owned by the release pool, and records the loaded level as lost. If the scene file
    /// cannot be read, the result is recorded all the same, and the dialog is empty and leaves for the map by
    /// itself.
    static LyGameLose* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;

private:
    static void recordLoss();
    void onRetry();
    void onBacktoMap();
};

class LyGameLoseLoader : public SceneClassLoader<LyGameLose> {};
