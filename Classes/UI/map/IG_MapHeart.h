#pragma once

#include <string>

#include "Classes/DarvCore/QCoreLayer.h"

class LyBoostHeartShow;

/// The lives widget of the map: the number of lives, the time until the next one, and a button that offers a
/// free life. It follows the player's lives for as long as it exists.
class IG_MapHeart : public QCoreLayer {
public:
    /// Creates a widget without its screen, owned by the release pool. Returns null if the scene file cannot
    /// be read.
    static IG_MapHeart* Layer();

    IG_MapHeart();

    /// Shows the number of lives.
    void updateLife();
    /// Shows the picture for full lives, or the plus sign.
    void setLifePlusVisible();
    /// Does both of the above, and shows "00:00" as the countdown of full lives.
    void updateLb();
    /// Shows `text` as the time until the next life.
    void updateLifeCD(const std::string* text);
    void setBtnEnable(bool enable);

    /// Handles a press of the plus button.
    void onLifeShop(engine::RefCounted* sender, int event);

    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    void claimLife(LyBoostHeartShow* popup);
};

/// The loader for the node type "IG_MapHeart".
class IG_MapHeartLoader : public SceneClassLoader<IG_MapHeart> {};
