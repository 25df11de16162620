#pragma once

#include <string>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"

namespace ad {

/// Keeps ads of one show type loaded. It is not implemented yet, so there is no preloader for any type.
class AdPreloader {
public:
    /// Returns null if there is no preloader for the type.
    static AdPreloader* shared(AdShowType /*type*/) { return nullptr; }

    /// Returns the numbers of the current load: "LOADS_PASSES_SESSION".
    std::string getOtherIdx() const { return "0_0_0"; }
};

}  // namespace ad
