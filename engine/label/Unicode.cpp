#include "engine/label/Unicode.h"

namespace engine {

bool isCJKUnicode(char32_t c) {
    struct Range {
        char32_t first;
        char32_t last;
    };
    static constexpr Range ranges[] = {{0x2E80, 0x2FDF},  {0x2FF0, 0x4DFF}, {0x4E00, 0x9FBF},
                                       {0xAC00, 0xD7AF},  {0xF900, 0xFAFF}, {0xFE30, 0xFE4F},
                                       {0x1F004, 0x1F682}};
    for (const Range& range : ranges) {
        if (c >= range.first && c <= range.last)
            return true;
    }
    return false;
}

bool isArabicUnicode(char32_t c) {
    return c >= 0x600 && c <= 0x6F0;
}

bool isRussianUnicode(char32_t c) {
    return c >= 0x400 && c <= 0x52F;
}

}  // namespace engine
