#pragma once

#include <set>
#include <string>

namespace TXHotUpdate {

class LocalState;

/// Writes the values that are not marked as applied into the settings store. One that does not fit its type
/// is left out. Main thread only.
void applyKVInfos(const LocalState& state);

/// Marks all changes of settings as applied. Returns the ids of those that were not.
std::set<std::string> markAsApplied(LocalState* state);

}  // namespace TXHotUpdate
