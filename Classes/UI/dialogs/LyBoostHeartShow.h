#pragma once

#include <functional>
#include <string>

#include "Classes/UI/dialogs/Dialog.h"

class IG_HeartGiftBox;

/// The pop-up that offers one free life in a gift box. It has no way out but the box; whoever opens the
/// pop-up decides what a tap on the box does.
class LyBoostHeartShow : public Dialog {
public:
    /// Runs once, when the box is tapped.
    using Claim = std::function<void(LyBoostHeartShow* popup)>;

    /// Creates the pop-up, owned by the release pool. Returns null if the scene file cannot be read or has no
    /// gift box.
    static LyBoostHeartShow* Layer();
    /// Adds the pop-up to the running scene with that tag, unless one is open already. Returns false if it
    /// cannot be created.
    static bool show(Claim claim, int tag = invalidTag);
    /// Shows the pop-up over a level. Its gift adds the life and then returns to the map, which offers the
    /// loaded level again. If the pop-up cannot be created, returns to the map at once. Like the level's
    /// other dialogs, it closes if the level is won or lost under it.
    static void showForRetry();

    /// Returns whether the running scene holds such a pop-up.
    static bool isOpen();

    // ---- The steps of a claim

    /// Opens the box and fades the rest of the pop-up out, then calls `then`. `key` names the first timer.
    void openGift(const std::string& key, std::function<void()> then);
    /// Flies the box to a point in the world, calls `arrived` and removes the pop-up.
    void flyGiftTo(engine::Vec2 worldTarget, std::function<void()> arrived);
    /// Shows that there is no network, and then closes the pop-up without a life.
    void refuseGift();

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    engine::WeakPtr<IG_HeartGiftBox> giftBox_;
};

/// The loader for the node type "LyBoostHeartShow".
class LyBoostHeartShowLoader : public SceneClassLoader<LyBoostHeartShow> {};
