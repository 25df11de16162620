#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

namespace engine {
class ProgressTimer;
class Sprite;
}  // namespace engine

class QCoreBtn;

/// The first screen of every run. Loads the game's sprite sheets behind a progress bar, then offers the play
/// button; a player who is still on level 1 goes there at once.
class WylMainLayer : public QCoreLayer {
public:
    /// Owned by the release pool. When the scene file cannot be read the screen is empty, but still loads and
    /// leads on.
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
    void startPreload();
    void plistImageAsyncCallback();
    void toNextLayer();
    void leaveOrOfferPlay();
    void showLaunchInterstitial();
    /// Shows the stored state of the check box, which `toggle` changes before.
    void getPrivacyState(bool toggle);

    engine::RefPtr<QCoreBtn> btnPlayGuest_;
    engine::RefPtr<QCoreBtn> btnPrivacyCheck_;
    engine::RefPtr<engine::Sprite> progressSprite_;
    /// Around the play button.
    engine::RefPtr<engine::Node> btnNd_;
    /// Around the progress bar.
    engine::RefPtr<engine::Node> loadingNd_;
    engine::RefPtr<engine::ProgressTimer> progressBar_;

    /// -1 until loading starts.
    int loadedCount_ = -1;
};

/// The node type "WylMainLayer".
class WylMainLayerLoader : public SceneClassLoader<WylMainLayer> {};
