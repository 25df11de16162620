#pragma once

#include <string>

class CArabicTransformer {
public:
    /// Prepares Arabic UTF-8 text for a font that simply draws characters from left to right: puts each
    /// line in visual order and replaces each letter with its contextual form. Invalid UTF-8 is
    /// returned unchanged.
    static std::string TransformToString(const std::string& text);
};
