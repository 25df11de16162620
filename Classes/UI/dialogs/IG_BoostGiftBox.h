#pragma once

#include "Classes/DarvCore/QCoreLayer.h"

class QCoreBtn;

/// The gift box of the level pop-up. It gives a random booster for the next level, after an interstitial.
class IG_BoostGiftBox : public QCoreLayer {
public:
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;

private:
    void openGift(QCoreBtn* button);
    void reveal();
};

class IG_BoostGiftBoxLoader : public SceneClassLoader<IG_BoostGiftBox> {};
