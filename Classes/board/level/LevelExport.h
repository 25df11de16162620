#pragma once

/// Loads the levels 1 to 1600 of the player's level set one after another, and writes them to the files
/// "levels.png" and "levelsIndex.png" in the writable folder, in the format of a level set. The last of them
/// is then the current level.
///
/// Returns 0, or -1 if a level cannot be loaded or a file cannot be written. The reason is logged. A
/// developer's tool.
int level_encode_process();
