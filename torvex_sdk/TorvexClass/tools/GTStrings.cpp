#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <algorithm>
#include <cstdarg>
#include <cstdlib>

#include "engine/base/Strings.h"

std::string GTFormat(const char* format, ...) {
    constexpr size_t longest = 102400 - 1;
    va_list arguments;
    va_start(arguments, format);
    std::string text = engine::formatList(format, arguments);
    va_end(arguments);
    text.resize(std::min(text.size(), longest));
    return text;
}

std::string replaceString(const std::string& text, const std::string& pattern,
                          const std::string& replacement) {
    if (pattern.empty())
        return text;
    std::string result;
    size_t begin = 0;
    for (size_t end; (end = text.find(pattern, begin)) != std::string::npos; begin = end + pattern.size())
        result += text.substr(begin, end - begin) + replacement;
    return result + text.substr(begin);
}

std::string deleteSubString(const std::string& text, const std::string& piece) {
    // Erasing in place would take seconds for a link that somebody has made for that.
    std::string rest;
    for (const char character : text) {
        rest += character;
        if (rest.ends_with(piece))
            rest.resize(rest.size() - piece.size());
    }
    return rest;
}

std::vector<std::string> split1(std::string_view text, std::string_view delimiters) {
    std::vector<std::string> pieces;
    rt_split(text, delimiters, pieces);
    return pieces;
}

void rt_split(std::string_view text, std::string_view delimiters, std::vector<std::string>& out) {
    size_t begin = 0;
    for (size_t end; (end = text.find_first_of(delimiters, begin)) != std::string::npos; begin = end + 1)
        out.emplace_back(text.substr(begin, end - begin));
    out.emplace_back(text.substr(begin));
}

int string2Int(const std::string& text) {
    return std::atoi(text.c_str());
}

float string2Float(const std::string& text) {
    return static_cast<float>(std::atof(text.c_str()));
}

std::string int2String(int number) {
    return std::to_string(number);
}

std::string long2String(int64_t number) {
    return std::to_string(number);
}
