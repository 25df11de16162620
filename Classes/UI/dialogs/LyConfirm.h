#pragma once

#include "Classes/UI/dialogs/Dialog.h"

/// Asks whether to give the level up, and shows the life that this costs. It records nothing: the life was
/// spent when the level began.
class LyConfirm : public Dialog {
public:
    /// What confirming does.
    enum class Kind { Nothing = 0, Retry = 1, BackToMap = 2 };

    /// Creates the dialog, owned by the release pool. Returns null if the scene file cannot be read.
    static LyConfirm* Layer();
    /// Leaves the level to play it again. A player without lives is offered one if there is a network, and
    /// goes to the map otherwise.
    static void onRetryCallback();

    void setLyConfirmCallback(Kind kind) { kind_ = kind; }

    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
    void onEnter() override;

private:
    void onCancel();
    void onConfirm();
    /// Plays a timeline of the heart with this index, counted from 0, if there is one.
    void showHeart(int index, const char* timeline) const;

    Kind kind_ = Kind::Nothing;
    /// The index of the heart that breaks.
    int spentHeart_ = 0;
};

class LyConfirmLoader : public SceneClassLoader<LyConfirm> {};
