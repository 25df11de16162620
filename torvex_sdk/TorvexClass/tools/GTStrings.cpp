#include "torvex_sdk/TorvexClass/tools/GTStrings.h"

#include <cstdlib>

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
