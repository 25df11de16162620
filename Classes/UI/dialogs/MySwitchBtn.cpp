/*
 * Toggles the music or the sound effects. The state lives in CtlAudioMgr alone, and the timeline
 * names are built from it at each use.
 */
#include "Classes/UI/dialogs/MySwitchBtn.h"

#include "Classes/game/CtlAudioMgr.h"

MySwitchBtn* MySwitchBtn::Layer() {
    return dynamic_cast<MySwitchBtn*>(
        read("btnMusicAndSound.lumora", {{"MySwitchBtn", engine::adopt(new MySwitchBtnLoader())}}));
}

void MySwitchBtn::onEnter() {
    showState("init");
    QCoreBtn::onEnter();
}

void MySwitchBtn::showReleased(bool clicked) {
    // A click needs no release timeline, because clickBtnSechel() plays the change of state.
    if (!clicked)
        showState("release");
}

void MySwitchBtn::clickBtnSechel(float dt) {
    if (_isMusic)
        CtlAudioMgr::getInstance()->setMusicEnabled(!isOn());
    else
        CtlAudioMgr::getInstance()->setSoundEnabled(!isOn());
    // The setting has already flipped, so this names the new state: switching the music off plays
    // "music off", with a space, while the other phases use names like "tap_music_off".
    iPlayAnim(stateName(' '));
    QCoreBtn::clickBtnSechel(dt);
}

bool MySwitchBtn::isOn() const {
    const CtlAudioMgr* const audio = CtlAudioMgr::getInstance();
    return _isMusic ? audio->getMusicEnabled() : audio->getSoundEnabled();
}

std::string MySwitchBtn::stateName(char separator) const {
    return std::string(_isMusic ? "music" : "sound") + separator + (isOn() ? "on" : "off");
}
