#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// How the SDK packs what it sends, receives and stores. Any thread may use these functions.

/// Decompresses a text in the zlib or gzip format. Returns "" if the content is not in one of them or is
/// damaged, or if the text is longer than 1 MB. What servers answer and what is stored is far shorter, but a
/// small content can be made to expand to any length.
std::string inflateText(std::string_view content);

/// Returns the text in the gzip format, or nothing if the compression fails.
std::vector<uint8_t> gzipText(std::string_view text);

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

/// Decompresses a gzip stream into the buffer `target`. Returns zlib's code, which is 1 if all of the text
/// fitted.
int gzDecompress(const uint8_t* source, size_t sourceLength, uint8_t* target, size_t targetLength);
