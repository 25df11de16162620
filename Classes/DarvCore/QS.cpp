/*
 * Cuts, fills and converts short texts. Everything that splits goes through split1(): the list
 * form of replace() puts arguments between its pieces, and the number lists convert them one by
 * one. The functions share no state and leave their inputs unchanged; split() alone writes to a
 * caller's object, adding to what is there.
 */
#include "Classes/DarvCore/QS.h"

#include <algorithm>
#include <cstdarg>
#include <cstdlib>
#include <iterator>
#include <sstream>

#include "engine/base/Strings.h"

std::string QS::replace(const std::string& text, const std::string& pattern, int value) {
    // The search matches any one character of the pattern, not the pattern as a whole. "Lv%d" with
    // "%d" and 7 matches at 2, skips two characters and gives "Lv7".
    const size_t position = text.find_first_of(pattern);
    if (position == std::string::npos)
        return text;
    // Clamped because substr() throws when its start lies beyond the end. For "5%" and "%d" the
    // match is at 1, and 1 + 2 would exceed the size of 2.
    const size_t rest = std::min(position + pattern.size(), text.size());
    return text.substr(0, position) + std::to_string(value) + text.substr(rest);
}

std::string QS::replace(const std::string& text, const std::string& delimiters,
                        const std::vector<std::string>& arguments) {
    const std::vector<std::string> pieces = split1(text, delimiters);
    // Needs at least one piece, even for an empty text. Since empty pieces are kept, each later
    // piece stands for exactly one delimiter before it: "#/#" splits into "", "/" and "", so one
    // argument "3" gives "3/". Arguments are inserted after the split, so delimiters inside them
    // stay as they are.
    std::string result = pieces[0];
    for (size_t i = 1; i < pieces.size(); i++) {
        if (i <= arguments.size())
            result += arguments[i - 1];
        result += pieces[i];
    }
    return result;
}

void QS::split(const std::string& text, const std::string& delimiters, std::vector<std::string>& out) {
    std::vector<std::string> pieces = split1(text, delimiters);
    out.insert(out.end(), std::move_iterator(pieces.begin()), std::move_iterator(pieces.end()));
}

std::vector<std::string> QS::split1(const std::string& text, const std::string& delimiters) {
    return engine::splitAtAny(text, delimiters);
}

std::vector<int> QS::split2Int(const std::string& text, const std::string& delimiters) {
    std::vector<int> numbers;
    // An empty piece still yields a number, so positions in the list match those in the text:
    // "4,,6" gives 4, 0, 6.
    for (const std::string& piece : split1(text, delimiters))
        numbers.push_back(std::atoi(piece.c_str()));
    return numbers;
}

std::vector<float> QS::split2float(const std::string& text, const std::string& delimiters) {
    std::vector<float> numbers;
    for (const std::string& piece : split1(text, delimiters))
        numbers.push_back(static_cast<float>(std::atof(piece.c_str())));
    return numbers;
}

double QS::_num(const std::string& text) {
    std::string number;
    for (const char c : text) {
        if ((c >= '0' && c <= '9') || c == '.' || c == '-')
            number += c;
    }
    // Conversion stops at the first character that cannot continue the number, so "10-20" gives
    // 10. Without any digits the result is 0.
    return std::atof(number.c_str());
}

std::string QS::_fS(const char* format, ...) {
    constexpr size_t longest = 102400 - 1;
    va_list arguments;
    va_start(arguments, format);
    std::string text = engine::formatList(format, arguments);
    va_end(arguments);
    if (text.size() > longest)
        text.resize(longest);
    return text;
}

template <typename Number>
std::string QS::_2S(Number value, int width) {
    std::ostringstream stream;
    stream << value;
    const std::string text = stream.str();
    // The subtraction is signed because an unsigned one would wrap to a huge count for a text
    // longer than the width. 7 at width 3 gives "007", while 1234 stays "1234".
    const size_t zeros = std::max<ptrdiff_t>(width - static_cast<ptrdiff_t>(text.size()), 0);
    return std::string(zeros, '0') + text;
}

// The template's body is visible only here, so other files can link only against the types listed
// below. A further type needs its own line.
template std::string QS::_2S(int, int);
template std::string QS::_2S(unsigned int, int);
template std::string QS::_2S(long, int);
template std::string QS::_2S(unsigned long, int);
template std::string QS::_2S(long long, int);
template std::string QS::_2S(unsigned long long, int);
template std::string QS::_2S(float, int);
template std::string QS::_2S(double, int);
template std::string QS::_2S(long double, int);
