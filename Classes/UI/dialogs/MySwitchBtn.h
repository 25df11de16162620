#pragma once

#include "Classes/DarvCore/QCoreBtn.h"

/// A button that turns the music or the sound effects on and off, and shows their state.
class MySwitchBtn : public QCoreBtn {
public:
    /// Creates a switch without a dialog, owned by the release pool. Returns null if the scene file cannot be
    /// read.
    static MySwitchBtn* Layer();

    /// Chooses between the music and the sound effects. Call it before the switch enters the scene.
    void setMusic(bool isMusic) { _isMusic = isMusic; }

    void onEnter() override;
    /// Changes the setting, and then calls the click handler.
    void clickBtnSechel(float dt) override;

protected:
    void showPressed() override { showState("tap"); }
    void showReleased(bool clicked) override;

private:
    bool isOn() const;
    /// Returns the setting and its state as the timelines name them, such as "music_on".
    std::string stateName(char separator) const;
    void showState(const std::string& phase) { iPlayAnim(phase + '_' + stateName('_')); }

    bool _isMusic = false;
};

class MySwitchBtnLoader : public SceneClassLoader<MySwitchBtn> {};
