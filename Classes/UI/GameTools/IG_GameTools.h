#pragma once

#include <array>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/UI/GameTools/CtlToolsEfx.h"

class LyBoostColorShow;

/// The booster bar of the level screen, with a button for the level's gift and one for the booster from the
/// level pop-up. A press selects a booster for CtlToolsEfx, and another press unselects it.
///
/// game::ig_GameTools points to it. The boosters that are left when it leaves the scene are lost.
class IG_GameTools : public QCoreLayer {
public:
    /// Loads a bar on its own, owned by the release pool. Returns null if its scene cannot be read.
    static IG_GameTools* Layer();

    IG_GameTools();

    /// Flies the pre-level booster onto its button, if the player has one.
    void showOutTools();
    /// Does the same for a booster that comes during the level. Before the first showOutTools() there is
    /// nothing to do.
    void showLateOutTool();
    /// Called when a use of the selected booster has been counted, before it is unselected.
    void onToolsUsedFinish();
    /// Puts the level's gift on its button and closes the dialog that shows it, if that is open.
    void closeGiftDialog();
    /// Disables the buttons for good, and fades the bar out.
    void doQuitAction();

    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void onEnter() override;
    void onExit() override;

private:
    // Presses
    void onInToolBtnClick(engine::RefCounted* sender, int event);
    void onOutToolBtnClick(engine::RefCounted* sender, int event);
    void press(SelectToolType bar);
    bool canPress(SelectToolType bar) const;
    void select(SelectToolType bar);
    void unselect();
    /// Lifts the button of a selected booster above the screen's shade, or puts it back on the bar.
    void switchToolSelectAnim(SelectToolType bar, ToolState state);

    // New boosters
    /// Draws the level's gift, and shows it in a dialog.
    void randonInTools();
    void confirmInToolCallBack();
    void onOutToolLanded();

    // Looks
    /// Shows the booster's icon and count, or the empty button once it is used up.
    void showBooster(SelectToolType bar);
    /// Enables the buttons that have something to offer, but only that of `selected` unless it is None.
    void enableButtons(SelectToolType selected = SelectToolType::None);

    /// Whether each button has something to offer, by SelectToolType.
    std::array<bool, 2> offered_{};
    engine::WeakPtr<LyBoostColorShow> giftDialog_;
    bool outToolsShown_ = false;
    bool quitting_ = false;
};

class IG_GameToolsLoader : public SceneClassLoader<IG_GameTools> {};
