#pragma once

/// Returns once every other thread of the process is asleep, which means that the game's workers have
/// finished what they were given. Gives up after some seconds.
void waitForOtherThreads();
