#pragma once

#include <string>
#include <vector>

/// Operations on texts. Characters are bytes.
class QS {
public:
    /// Puts `value` in the place of the first character that occurs in `pattern` and of what follows it, as
    /// many characters as `pattern` has. A text without such a character stays as it is.
    static std::string replace(const std::string& text, const std::string& pattern, int value);
    /// Puts one argument after the other in the place of the characters that occur in `delimiters`; those
    /// left over vanish. "#/#" with "3" and "5" gives "3/5".
    static std::string replace(const std::string& text, const std::string& delimiters,
                               const std::vector<std::string>& arguments);

    /// The pieces between characters that occur in `delimiters`, empty ones included. split() appends them.
    static void split(const std::string& text, const std::string& delimiters, std::vector<std::string>& out);
    static std::vector<std::string> split1(const std::string& text, const std::string& delimiters);
    /// A piece that is no number gives 0.
    static std::vector<int> split2Int(const std::string& text, const std::string& delimiters);
    static std::vector<float> split2float(const std::string& text, const std::string& delimiters);

    /// The number that the digits, points and minus signs of the text make: "a-1.5b" gives -1.5.
    static double _num(const std::string& text);

    /// What printf would print, cut after 102399 characters.
    [[gnu::format(printf, 1, 2)]] static std::string _fS(const char* format, ...);

    /// A number as a stream prints it, with zeros in front up to `width` characters. For all number types
    /// from int on.
    template <typename Number>
    static std::string _2S(Number value, int width);
};
