#pragma once

namespace torvex {

/// Plays the game's music on behalf of OrvMusic.
class OrvMusicDelegate {
public:
    virtual ~OrvMusicDelegate() = default;

    virtual void pauseGameMusic() = 0;
    virtual void resumeGameMusic() = 0;
    /// Returns whether the player has switched the music off.
    virtual bool isGameMuted() = 0;
};

}  // namespace torvex
