#include "engine/base/Utf8.h"

#include <cstddef>
#include <cstdint>

namespace engine {
namespace {

bool isCharacter(char32_t codePoint) {
    return codePoint < 0xD800 || (codePoint > 0xDFFF && codePoint <= 0x10FFFF);
}

// Bytes of the sequence that `lead` begins, or 0 when it begins none.
size_t sequenceLength(uint8_t lead) {
    if (lead < 0x80)
        return 1;
    if (lead >= 0xC2 && lead < 0xE0)
        return 2;
    if (lead >= 0xE0 && lead < 0xF0)
        return 3;
    return lead >= 0xF0 && lead < 0xF5 ? 4 : 0;
}

// Takes one character off the front of `*text`.
bool readCharacter(std::string_view* text, char32_t* codePoint) {
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const uint8_t lead = static_cast<uint8_t>(text->front());
    const size_t length = sequenceLength(lead);
    if (length == 0 || length > text->size())
        return false;
    char32_t value = length == 1 ? lead : lead & (0xFF >> (length + 1));
    for (size_t i = 1; i < length; ++i) {
        const uint8_t next = static_cast<uint8_t>((*text)[i]);
        if ((next & 0xC0) != 0x80)
            return false;
        value = value << 6 | (next & 0x3F);
    }
    text->remove_prefix(length);
    *codePoint = value;
    return value >= smallest[length] && isCharacter(value);
}

void appendCharacter(char32_t codePoint, std::string* text) {
    const auto append = [text](char32_t byte) { text->push_back(static_cast<char>(byte)); };
    if (codePoint < 0x80) {
        append(codePoint);
        return;
    }
    if (codePoint < 0x800) {
        append(0xC0 | codePoint >> 6);
    } else if (codePoint < 0x10000) {
        append(0xE0 | codePoint >> 12);
        append(0x80 | (codePoint >> 6 & 0x3F));
    } else {
        append(0xF0 | codePoint >> 18);
        append(0x80 | (codePoint >> 12 & 0x3F));
        append(0x80 | (codePoint >> 6 & 0x3F));
    }
    append(0x80 | (codePoint & 0x3F));
}

}  // namespace

bool utf8ToUtf32(std::string_view text, std::u32string* codePoints) {
    codePoints->clear();
    codePoints->reserve(text.size());
    while (!text.empty()) {
        char32_t codePoint;
        if (!readCharacter(&text, &codePoint)) {
            codePoints->clear();
            return false;
        }
        codePoints->push_back(codePoint);
    }
    return true;
}

bool utf32ToUtf8(std::u32string_view codePoints, std::string* text) {
    text->clear();
    for (const char32_t codePoint : codePoints) {
        if (!isCharacter(codePoint)) {
            text->clear();
            return false;
        }
        appendCharacter(codePoint, text);
    }
    return true;
}

}  // namespace engine
