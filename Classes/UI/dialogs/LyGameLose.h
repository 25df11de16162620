#pragma once

#include "Classes/UI/dialogs/ResultDialog.h"

/// Tells the player that the level is lost, and offers another try.
class LyGameLose : public ResultDialog {
public:
    /// Loads the dialog, owned by the release pool, so that it can open at once later. Returns null if the
    /// scene file cannot be read.
    static LyGameLose* load();
    /// Records the loaded level as lost, and returns `loaded`, which load() has returned for this level. If
    /// that is null, creates the dialog, owned by the release pool. If the scene file cannot be read, the
    /// result is recorded all the same, and the dialog is empty and leaves for the map by itself.
    static LyGameLose* Layer(LyGameLose* loaded = nullptr);

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void onExit() override;

private:
    static void recordLoss();
    void onRetry();
    void onBacktoMap();
};

class LyGameLoseLoader : public SceneClassLoader<LyGameLose> {};
