#pragma once

#include <string>

class CArabicTransformer {
public:
    /// Arabic text for a font that draws one character after the other from left to right: each line in that
    /// order, and each letter in the form for its place. UTF-8; text that is not valid comes back as it is.
    static std::string TransformToString(const std::string& text);
};
