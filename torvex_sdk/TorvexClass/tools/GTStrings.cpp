/*
 * Splits, replaces and converts texts, and reads and writes small text files through the engine's
 * FileUtils. The functions share no state.
 */
#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

std::string deleteSubString(const std::string& text, const std::string& piece) {
    // Erasing in place would take seconds for a link that somebody has made for that.
    std::string rest;
    // The piece is cut off as soon as it completes the end of `rest`, so `rest` never contains it.
    // For "aabb" without "ab", `rest` grows to "aab", shrinks to "a", grows to "ab" and ends
    // empty.
    for (const char character : text) {
        rest += character;
        if (rest.ends_with(piece))
            rest.resize(rest.size() - piece.size());
    }
    return rest;
}

std::vector<std::string> split1(std::string_view text, std::string_view delimiters) {
    return engine::splitAtAny(text, delimiters);
}

void rt_split(std::string_view text, std::string_view delimiters, std::vector<std::string>& out) {
    std::vector<std::string> pieces = split1(text, delimiters);
    out.insert(out.end(), std::move_iterator(pieces.begin()), std::move_iterator(pieces.end()));
}

// Text after the number is ignored, so "12px" gives 12. The number must fit into an int.
int string2Int(const std::string& text) {
    return std::atoi(text.c_str());
}

float string2Float(const std::string& text) {
    return static_cast<float>(std::atof(text.c_str()));
}

std::string replaceString(std::string_view text, std::string_view from, std::string_view to) {
    // An empty `from` would be found at the same place forever.
    if (from.empty())
        return std::string(text);
    std::string result;
    size_t begin = 0;
    // The search goes on behind each match, so inserted text is not searched: "aaa" with "aa"
    // replaced by "b" gives "ba".
    for (size_t found; (found = text.find(from, begin)) != std::string::npos; begin = found + from.size())
        result.append(text, begin, found - begin).append(to);
    return result.append(text, begin);
}

std::string GTReplace(std::string_view text, std::string_view from, std::string_view to) {
    return replaceString(text, from, to);
}

std::string rt_num2string(int64_t number, int width) {
    const std::string digits = std::to_string(number);
    // The sign counts as a character: -5 with width 4 gives "00-5". Longer numbers are not cut.
    const int missing = width - static_cast<int>(digits.size());
    return std::string(std::max(missing, 0), '0') + digits;
}

int write_string_to_file_append(const std::string& path, const std::string& text) {
    return engine::FileUtils::getInstance()->writeStringToFile(text + '\n', path) ? 0 : -1;
}

std::string readFileWithPath(const std::string& path) {
    std::string text = engine::FileUtils::getInstance()->getStringFromFile(path);
    std::erase(text, '\n');
    return text;
}
