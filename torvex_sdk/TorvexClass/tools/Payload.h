#pragma once

#include <string>
#include <string_view>

/// The two text forms in which the SDK sends and stores data. Any thread may use them.

/// Returns the text, up to its first NUL, compressed, encoded for a URL and mixed with random characters from
/// `drawCharacter`, one before every tenth. There is no key, so this keeps nothing secret. Returns "" if the
/// compression fails.
std::string scramblePayload(std::string_view text, char (*drawCharacter)());
/// Reverses scramblePayload(). Returns "" if the text is not in that form.
std::string unscramblePayload(std::string_view text);

/// Returns the text compressed and encoded for a URL, or "" if the compression fails.
std::string compressPayload(std::string_view text);
/// Reverses compressPayload(). Returns "" if the text is not in that form.
std::string decompressPayload(std::string_view text);
