#pragma once

#include <string>
#include <vector>

#include "content/levels/Pattern.h"

namespace content {

/// Returns the text of a level that is made from the pattern. The level's number and `variant` decide on its
/// fillings, colours and goals, and on whether it is mirrored. Throws an Error if a zone's role has no
/// filling yet.
std::string writeLevel(const Pattern& pattern, const std::vector<Filling>& fillings, int number, int variant);

/// Returns how many chances a pattern or filling has in a draw for the level. What is new has more, so that
/// the player gets to know it.
int countTickets(int from, int number);

}  // namespace content
