#pragma once

#include <algorithm>
#include <string>

#include "Classes/UI/dialogs/ResultDialog.h"

/// Celebrates a won level and leads back to the map. The win is stored long before the dialog opens.
class LyGameWin : public ResultDialog {
public:
    /// Loads the dialog, owned by the release pool, so that it can open at once later. Returns null if the
    /// scene file cannot be read.
    static LyGameWin* load();
    /// Returns `loaded`, which load() has returned for this level. If that is null, creates the dialog, owned
    /// by the release pool. If the scene file cannot be read, the dialog is empty and leaves for the map by
    /// itself.
    static LyGameWin* Layer(LyGameWin* loaded = nullptr);

    /// Records the loaded level as won: unlocks the next level if this was the newest, stores the score and
    /// the stars if they are the best, and gives the life back.
    static void recordWin(int score, int stars);
    /// Reports the end of the level to the statistics. They measure the time until then, and what follows
    /// from the report may cover the screen.
    static void reportWin(int score, int stars);

    /// Raises the loaded level's best score to `score`, without storing it.
    static void submitScore(int score);
    /// Returns the most stars that the player has earned in the loaded level.
    static int maxStar();

    /// Sets the stars that the dialog shows, of which there are 1 to 3.
    void initGameWin(int stars) { stars_ = std::clamp(stars, 1, 3); }
    /// Plays the entrance for the stars of initGameWin().
    void playAnimIn() { iPlayAnim("in" + std::to_string(stars_)); }

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    void onContinue();
    void onClose();
    void leaveForMap(std::function<void()> then);

    int stars_ = 1;
};

class LyGameWinLoader : public SceneClassLoader<LyGameWin> {};
