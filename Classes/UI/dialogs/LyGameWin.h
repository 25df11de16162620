#pragma once

#include "Classes/UI/dialogs/ResultDialog.h"

/// Celebrates a won level and leads back to the map.
class LyGameWin : public ResultDialog {
public:
    /// Loads the dialog, owned by the release pool, so that it can open at once later. Returns null if the
    /// scene file cannot be read.
    static LyGameWin* load();
    /// Records the loaded level as won, and returns `loaded`, which load() has returned for this level. If
    /// that is null, creates the dialog, owned by the release pool. If the scene file cannot be read, the
    /// result is recorded all the same, and the dialog is empty and leaves for the map by itself.
    static LyGameWin* Layer(LyGameWin* loaded = nullptr);

    /// Raises the loaded level's best score to the current score. initGameWin() stores it.
    static void submitScore();
    /// Returns the most stars that the player has earned in the loaded level.
    static int maxStar();

    /// Stores the stars, of which there are 1 to 3, and unlocks the next level if this was the newest.
    void initGameWin(int stars);
    /// Plays the entrance for the stars of initGameWin().
    void playAnimIn() { iPlayAnim("in" + std::to_string(stars_)); }

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    static void recordWin();
    void onContinue();
    void onClose();
    void leaveForMap(std::function<void()> then);

    int stars_ = 1;
};

class LyGameWinLoader : public SceneClassLoader<LyGameWin> {};
