#pragma once

#include "Classes/UI/dialogs/SettingsDialog.h"

/// The map's settings, which also lead to the rating, the privacy settings and the way out of the app.
class LySettingsOut : public SettingsDialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LySettingsOut* Layer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    void onMark();
    /// Shows an ad, and then asks whether the player wants to leave.
    void offerExit();
    void askToExit();
};

class LySettingsOutLoader : public SceneClassLoader<LySettingsOut> {};
