#pragma once

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/UI/dialogs/IG_BoostGiftBox.h"

/// The egg that holds the level pop-up's gift box until the player reaches the gift level.
class IG_BoostGiftEgg : public QCoreLayer {
public:
    /// Returns the box, which the egg owns, or null if the scene has none.
    IG_BoostGiftBox* getGiftBox() const { return getMember<IG_BoostGiftBox>("giftbox"); }
};

class IG_BoostGiftEggLoader : public SceneClassLoader<IG_BoostGiftEgg> {};
