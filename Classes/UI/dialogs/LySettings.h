#pragma once

#include "Classes/UI/dialogs/LyConfirm.h"
#include "Classes/UI/dialogs/SettingsDialog.h"

/// The settings within a level, which also lead out of it. The board keeps running underneath.
class LySettings : public SettingsDialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LySettings* Layer();

    /// Hides the two buttons that lead out of the level.
    void disPlayToMap();
    /// These do what the two buttons do.
    void onBackToMap();
    void onRetry();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    /// Asks for confirmation, and with the power system leaves the level without asking.
    void quit(LyConfirm::Kind kind);
};

class LySettingsLoader : public SceneClassLoader<LySettings> {};
