#pragma once

#include <set>
#include <string>

namespace TXHotUpdate {

class LocalState;

/// Puts the folders of installed patches in front of the engine's search paths: of one patch the newest
/// version first, and of several patches the last one. Folders of withdrawn patches are taken off. Main
/// thread only.
void updateSearchPaths(const LocalState& state);

/// Writes the values that are not marked as applied into the settings store. One that does not fit its type
/// is left out. Main thread only.
void applyKVInfos(const LocalState& state);

/// Marks all changes of settings as applied. Returns the ids of those that were not.
std::set<std::string> markAsApplied(LocalState* state);

}  // namespace TXHotUpdate
