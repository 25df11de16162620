#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace engine {

/// Decodes `text` into `*codePoints` and returns true. If any sequence is malformed, returns false and leaves
/// `*codePoints` empty.
bool utf8ToUtf32(std::string_view text, std::u32string* codePoints);

/// Encodes `codePoints` into `*text` and returns true. If there is a surrogate or a value above U+10FFFF,
/// returns false and leaves `*text` empty.
bool utf32ToUtf8(std::u32string_view codePoints, std::string* text);

/// Convert to and from the encoding of Java's strings. They never fail: a malformed sequence or an unpaired
/// surrogate becomes U+FFFD.
std::u16string utf8ToUtf16(std::string_view text);
std::string utf16ToUtf8(std::u16string_view units);

/// Returns the first `count` characters of a text that may come from anywhere. A malformed sequence becomes
/// U+FFFD.
std::string firstCharacters(std::string_view text, size_t count);

}  // namespace engine
