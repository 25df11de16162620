#pragma once

#include <string>
#include <vector>

/// String helpers. They treat each byte as one character.
class QS {
public:
    /// Finds the first character of `text` that occurs in `pattern`, and returns `text` with `pattern.size()`
    /// characters from there replaced by `value`. Returns `text` unchanged if there is no such character.
    static std::string replace(const std::string& text, const std::string& pattern, int value);
    /// Returns `text` with each character that occurs in `delimiters` replaced by the next argument, or
    /// removed once the arguments run out. For example, "#/#" with "3" and "5" gives "3/5".
    static std::string replace(const std::string& text, const std::string& delimiters,
                               const std::vector<std::string>& arguments);

    /// Splits `text` at every character that occurs in `delimiters`, keeping empty pieces. split() appends
    /// the pieces to `out`; split1() returns them.
    static void split(const std::string& text, const std::string& delimiters, std::vector<std::string>& out);
    static std::vector<std::string> split1(const std::string& text, const std::string& delimiters);
    /// Splits like split1() and converts each piece to a number. A piece that is not a number becomes 0.
    static std::vector<int> split2Int(const std::string& text, const std::string& delimiters);
    static std::vector<float> split2float(const std::string& text, const std::string& delimiters);

    /// Returns the number formed by the digits, dots and minus signs in `text`: "a-1.5b" gives -1.5.
    static double _num(const std::string& text);

    /// Formats like printf and returns the result, truncated to 102399 characters.
    [[gnu::format(printf, 1, 2)]] static std::string _fS(const char* format, ...);

    /// Returns `value` as a stream prints it, padded with leading zeros to `width` characters. Supports int,
    /// the wider integer types and the floating-point types.
    template <typename Number>
    static std::string _2S(Number value, int width);
};
