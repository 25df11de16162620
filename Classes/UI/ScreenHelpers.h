#pragma once

#include <functional>
#include <string>

namespace engine {
class Node;
}

// What several screens do in the same way.

/// The tag of the level pop-up, the settings and their like. No such dialog opens while its parent has a
/// child with this tag.
inline constexpr int dialogTag = 1031;

/// Lays out all texts below `node`, which may be null. A screen that is loaded ahead of time needs this:
/// texts are otherwise laid out when they are first drawn, and then search the device's fonts for their
/// letters.
void layOutTexts(const engine::Node* node);

/// Makes `level` the current level and opens its pop-up on the running scene. Does nothing if a dialog is
/// open there, or if the level cannot be read: its empty board would only cost a life.
void openLevelPopup(int level);

/// Shows a notice over the running scene that there is no network. The notice removes itself after the
/// returned number of seconds. One that is still showing starts again.
float showNoNetworkNotice();

/// Asks for an interstitial, and calls `then`, if given, once it has closed or could not be shown. That may
/// be at once, or after the caller is gone.
void showInterstitial(const std::string& placement, const std::function<void()>& then = nullptr);
/// Works like showInterstitial(), for the end of a level. The first three of a run have their own placement.
void showEndOfLevelInterstitial(const std::function<void()>& then = nullptr);
/// Asks for the launch interstitial in 0.2 s, on the screen's timer `key`, unless this process has done so.
void scheduleLaunchInterstitial(engine::Node* screen, const char* key);

/// These fade over to the music of the map and of a level.
void playMapMusic();
void playLevelMusic();

/// Returns the factor that balances the drop rates, in whole percent, as the statistics report it.
int getDropRatePercent();
