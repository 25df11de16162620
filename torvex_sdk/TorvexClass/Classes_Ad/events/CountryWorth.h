#pragma once

#include <string>

namespace ad::event {

/// Returns what a player from the country, given by its two-letter code, costs the maker in dollars. Returns
/// 0 if that is unknown.
float getCountryWorth(const std::string& country);

}  // namespace ad::event
