#pragma once

#include "Classes/UI/dialogs/Dialog.h"

/// Shows which booster the level's gift holds. It asks for an interstitial when it opens.
class LyBoostColorShow : public Dialog {
public:
    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read, or has
    /// no button to close it with.
    static LyBoostColorShow* Layer();

    /// Call this before the dialog enters the scene.
    void setBoostType(int type) { type_ = type; }
    /// Sets what happens once the player has confirmed and the dialog has moved out. It must remove the
    /// dialog.
    void registerCallBack(const std::function<void()>& onConfirmed);

    void onEnter() override;

private:
    int type_ = 0;
};

class LyBoostColorShowLoader : public SceneClassLoader<LyBoostColorShow> {};
