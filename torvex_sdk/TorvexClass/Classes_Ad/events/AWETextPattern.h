#pragma once

#include <regex>
#include <string>
#include <vector>

namespace ad::event {

/// A regular expression of the configuration, for names that ad networks have chosen.
class AWETextPattern {
public:
    /// An expression that does not compile, or has more than 1000 bytes, is logged and matches nothing. In a
    /// list like "A|B", without brackets, each part may have 1000 bytes, and all together 20,000.
    explicit AWETextPattern(const std::string& expression);

    /// Returns whether the expression describes the whole text, which may have any bytes. A text of more than
    /// 1000 bytes never matches.
    bool matches(const std::string& text) const;

private:
    std::vector<std::regex> parts_;  ///< one of them must describe the text
};

}  // namespace ad::event
