#pragma once

#include <optional>
#include <regex>
#include <string>

namespace ad::event {

/// A regular expression of the configuration, for names that ad networks have chosen.
class AWETextPattern {
public:
    /// An expression that does not compile, or has more than 1000 bytes, is logged and matches nothing.
    explicit AWETextPattern(const std::string& expression);

    /// Returns whether the expression describes the whole text, which may have any bytes. A text of more than
    /// 1000 bytes never matches.
    bool matches(const std::string& text) const;

private:
    std::optional<std::regex> regex_;
};

}  // namespace ad::event
