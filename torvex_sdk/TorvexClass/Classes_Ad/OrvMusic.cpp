/*
 * Compares the remembered state of other apps' music with a fresh look at each return to the game,
 * and on a change pauses or resumes the game's music and mutes or unmutes ads. The opening and
 * closing of an ad affect only the game's music, through the delegate.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusic.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/OrvMusicDelegate.h"
#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

namespace torvex {

OrvMusic* OrvMusic::getInstance() {
    static auto* const instance = new OrvMusic();
    return instance;
}

OrvMusic::OrvMusic() {
    _init();
}

void OrvMusic::_init() {
    _isOtherAppMusicPlaying = TorvexPlatform::is3rdAppMusicPlaying();
}

bool OrvMusic::isCanPlayGameMusic() const {
    return !_isOtherAppMusicPlaying;
}

void OrvMusic::onGameLaunch() {
    const bool isOtherPlaying = TorvexPlatform::is3rdAppMusicPlaying();
    ad::AdUtils::shared()->setMuteAd(isOtherPlaying || _isGameMuted());
}

void OrvMusic::onAppBecomeActive() {
    if (TorvexPlatform::is3rdAppMusicPlaying() != _isOtherAppMusicPlaying)
        _check3rdAppMusicStatus();
}

void OrvMusic::onAdShowStart() {
    _delegatePauseGameMusic();
}

void OrvMusic::onAdShowClosed() {
    // Looks afresh but leaves the remembered state alone, so the next onAppBecomeActive() still
    // notices a change and adjusts the ads.
    _setupGameMusicStatus();
}

bool OrvMusic::_isGameMuted() const {
    // Without a delegate the game counts as not muted.
    return _musicDelegate && _musicDelegate->isGameMuted();
}

void OrvMusic::_delegatePauseGameMusic() {
    if (_musicDelegate)
        _musicDelegate->pauseGameMusic();
}

void OrvMusic::_delegateResumeGameMusic() {
    if (_musicDelegate && !_isGameMuted())
        _musicDelegate->resumeGameMusic();
}

void OrvMusic::_setupGameMusicStatus() {
    if (TorvexPlatform::is3rdAppMusicPlaying())
        _delegatePauseGameMusic();
    else
        _delegateResumeGameMusic();
}

void OrvMusic::_setAdMuted(bool mute) {
    // While the player wants no sound, ads stay muted.
    if (mute || !_isGameMuted())
        ad::AdUtils::shared()->setMuteAd(mute);
}

void OrvMusic::_check3rdAppMusicStatus() {
    _setupGameMusicStatus();
    const bool isOtherPlaying = TorvexPlatform::is3rdAppMusicPlaying();
    if (isOtherPlaying == _isOtherAppMusicPlaying)
        return;
    _setAdMuted(isOtherPlaying);
    // Stored last, since the comparison above needs the old value.
    _isOtherAppMusicPlaying = isOtherPlaying;
}

}  // namespace torvex
