#pragma once

#include "engine/scene/Layer.h"
#include "lumora/loaders/LayerLoader.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

/// A full-screen house ad. Its scene comes with the ad's files, which OrvAdLayerController loads first. While
/// it is open, no touch or key reaches what it covers. Its scene has a button that closes it. After some
/// seconds the back key does the same, in case the button is out of reach.
class OrvInterstitialAdLayer : public engine::Layer, public AdScene {
public:
    static OrvInterstitialAdLayer* create();
    /// Shows the ad over everything else, in place of one that is open. Returns false if there is none to
    /// show.
    static bool Show();

    OrvInterstitialAdLayer();

    void onEnter() override;
    void onExit() override;
    void onKeyReleased(int keyCode, engine::Event* event) override;

    void onNodeLoaded(engine::Node* root, lumora::NodeLoader* loader) override;
    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;

private:
    /// Returns null if there is no scene, or if the player could not leave it.
    static OrvInterstitialAdLayer* Layer();

    void onDownloadClick(engine::RefCounted* sender, int event);
    void onCloseClick(engine::RefCounted* sender, int event);
    void onUrlClick(engine::RefCounted* sender, int event);
    /// Closes the ad after its closing animation, or in the middle of one that takes too long.
    void beginToClose();
    void close();

    bool hasCloseButton_ = false;
    bool mayLeaveByKey_ = false;
    bool isClosing_ = false;
};

class OrvInterstitialAdLayerLoader : public lumora::LoaderOf<OrvInterstitialAdLayer, lumora::LayerLoader> {};
