#pragma once

#include <map>
#include <memory>
#include <string>
#include <variant>

#include "torvex_sdk/TorvexClass/Classes_Ad/AdType.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdBoundPriceMethod.h"

class SettingsNode;

namespace ad {

/// Sets the lowest price for single ad units, ad types or show types.
class AdBoundPriceAction {
public:
    /// Reads an array of methods, each with its "target". Entries whose method or target is unknown are left
    /// out.
    explicit AdBoundPriceAction(const SettingsNode& config);

    /// Returns the bound of the unit if it has one, else that of its ad type, else that of its show type,
    /// else 0.
    float getBoundPrice(AdShowType showType, AdType adType, const std::string& adKey) const;

private:
    /// An ad unit's key, or one of the two types.
    using Target = std::variant<std::string, AdType, AdShowType>;

    std::map<Target, std::shared_ptr<AdBoundPriceMethod>> methods_;
};

}  // namespace ad
