#pragma once

#include <string>
#include <string_view>

namespace engine {

/// Replaces `*codePoints` by the characters of `text` and answers true. One malformed sequence fails the
/// whole text: the answer is false and the result is empty.
bool utf8ToUtf32(std::string_view text, std::u32string* codePoints);

/// The way back, with the same contract; surrogates and numbers above U+10FFFF are no characters.
bool utf32ToUtf8(std::u32string_view codePoints, std::string* text);

}  // namespace engine
