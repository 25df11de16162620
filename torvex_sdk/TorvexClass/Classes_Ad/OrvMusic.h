#pragma once

namespace torvex {

class OrvMusicDelegate;

/// Keeps the game's music and the sound of ads out of the way of music that another app plays. The game has
/// not set a delegate so far, and without one only ads are muted. Main thread only.
class OrvMusic {
public:
    static OrvMusic* getInstance();

    /// The delegate is not owned; pass null before it is destroyed.
    void setMusicDelegate(OrvMusicDelegate* delegate) { _musicDelegate = delegate; }

    /// Returns whether the game's music may play, as far as the last look at the other apps tells.
    bool isCanPlayGameMusic() const;

    /// These are called when the game starts, when it becomes the active app again, and when a full-screen ad
    /// opens and closes.
    void onGameLaunch();
    void onAppBecomeActive();
    void onAdShowStart();
    void onAdShowClosed();

    /// Looks at the other apps again, and changes nothing else.
    void _init();

private:
    OrvMusic();

    bool _isGameMuted() const;
    void _delegatePauseGameMusic();
    void _delegateResumeGameMusic();
    void _setupGameMusicStatus();
    void _setAdMuted(bool mute);
    void _check3rdAppMusicStatus();

    OrvMusicDelegate* _musicDelegate = nullptr;
    bool _isOtherAppMusicPlaying = false;  ///< as last observed
};

}  // namespace torvex
