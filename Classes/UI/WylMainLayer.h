#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine

class QCoreBtn;

/// The first screen after every launch. It shows a progress bar while it loads the game's sprite sheets, then
/// shows the play button. A player who is still on level 1 is sent straight to that level.
class WylMainLayer : public QCoreLayer {
public:
    /// Creates the screen, owned by the release pool. If the scene file cannot be read, the screen is empty
    /// but still loads the sprite sheets and continues to the next screen.
    static WylMainLayer* Layer();

    WylMainLayer();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;
    void update(float dt) override;

    // ---- Clicks

    void onPlayAsGuest(QCoreBtn* button, int tag);
    void onClickPrivacyLink(QCoreBtn* button, int tag);
    void onCheckPrivacy(QCoreBtn* button, int tag);

protected:
    ~WylMainLayer() override;

private:
    /// Centres the logo and the buttons on the safe area. They have the scale of the whole screen, or a
    /// smaller one if they would not fit.
    void placeStage();
    void startPreload();
    void plistImageAsyncCallback();
    void toNextLayer();
    void leaveOrOfferPlay();
    /// Updates the privacy check box from the stored setting. If `toggle` is true, flips the setting first.
    void getPrivacyState(bool toggle);

    engine::RefPtr<QCoreBtn> btnPlayGuest_;
    engine::RefPtr<QCoreBtn> btnPrivacyCheck_;
    engine::RefPtr<engine::Sprite> progressSprite_;
    /// The container of the play button.
    engine::RefPtr<engine::Node> btnNd_;
    /// The container of the progress bar.
    engine::RefPtr<engine::Node> loadingNd_;
    engine::RefPtr<engine::ProgressTimer> progressBar_;

    /// The number of textures loaded so far, or -1 before loading starts.
    int loadedCount_ = -1;
};

/// The loader for the node type "WylMainLayer".
class WylMainLayerLoader : public SceneClassLoader<WylMainLayer> {};
