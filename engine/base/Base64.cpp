/*
 * Converts between bytes and Base64 text, three bytes to four characters. Decoding looks digits up
 * in a table that is built at compile time from the encoder's alphabet, so the two directions
 * cannot disagree. An empty result can mean empty input as well as invalid text.
 */
#include "engine/base/Base64.h"

#include <array>

namespace engine {
namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
constexpr uint8_t noDigit = 0xFF;
/// What many encoders put between and behind the lines of a long text.
constexpr std::string_view blanks = " \t\r\n";

constexpr std::array<uint8_t, 256> makeDigits() {
    std::array<uint8_t, 256> digits{};
    digits.fill(noDigit);
    for (size_t i = 0; i < alphabet.size(); ++i)
        digits[static_cast<uint8_t>(alphabet[i])] = static_cast<uint8_t>(i);
    return digits;
}

constexpr std::array<uint8_t, 256> digitValues = makeDigits();

}  // namespace

std::string encodeBase64(const uint8_t* bytes, size_t length) {
    // Rounds up to whole groups: 4 bytes give (4 + 2) / 3 * 4 = 8 characters. Those that the loop
    // leaves unwritten remain as padding.
    std::string text((length + 2) / 3 * 4, '=');
    char* out = text.data();
    for (size_t i = 0; i < length; i += 3, out += 4) {
        const uint32_t second = i + 1 < length ? bytes[i + 1] : 0;
        const uint32_t third = i + 2 < length ? bytes[i + 2] : 0;
        const uint32_t group = bytes[i] << 16 | second << 8 | third;
        out[0] = alphabet[group >> 18];
        out[1] = alphabet[group >> 12 & 63];
        if (i + 1 < length)
            out[2] = alphabet[group >> 6 & 63];
        if (i + 2 < length)
            out[3] = alphabet[group & 63];
    }
    return text;
}

std::vector<uint8_t> decodeBase64(std::string_view encoded) {
    std::string text(encoded);
    std::erase_if(text, [](char character) { return blanks.find(character) != std::string_view::npos; });
    if (text.size() % 4 != 0)
        return {};
    // Strips at most two; a third "=" is not in the table and makes the text invalid.
    for (int padding = 0; padding < 2 && text.ends_with('='); ++padding)
        text.pop_back();

    std::vector<uint8_t> bytes;
    bytes.reserve(text.size() * 3 / 4);
    uint32_t bits = 0;
    int bitCount = 0;
    for (const char character : text) {
        const uint8_t digit = digitValues[static_cast<uint8_t>(character)];
        if (digit == noDigit)
            return {};
        bits = bits << 6 | digit;
        bitCount += 6;
        // A byte is taken as soon as eight bits are there. "TQ==" gives the digits 19 and 16, so
        // bits is 1232, and 1232 >> 4 is 77, or "M". The four bits left over are dropped.
        if (bitCount >= 8) {
            bitCount -= 8;
            bytes.push_back(static_cast<uint8_t>(bits >> bitCount));
        }
    }
    return bytes;
}

}  // namespace engine
