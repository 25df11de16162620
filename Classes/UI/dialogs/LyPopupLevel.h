#pragma once

#include "Classes/UI/HandHint.h"
#include "Classes/UI/dialogs/Dialog.h"

/// The pop-up before a level. It shows the goals of the loaded level, offers a booster as a gift, and starts
/// the level. openLevelPopup() opens it.
class LyPopupLevel : public Dialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LyPopupLevel* Layer();

    /// Turns the player's attention from the gift to the play button.
    void onGiftOpened();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    void showEgg();
    void showHands();
    void hideHands();
    void onCloseClick();
    void onPlayClick();

    HandHint giftHand_;
    HandHint playHand_;
};

class LyPopupLevelLoader : public SceneClassLoader<LyPopupLevel> {};
