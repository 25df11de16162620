#pragma once

class OrvAnimationBakeModel;

/// Returns true if every frame of the animation can be played without further checks: all slots, list entries
/// and vertices that it refers to exist, and none of its lists is too long. Logs the reason otherwise.
bool canBePlayed(const OrvAnimationBakeModel& animation);
