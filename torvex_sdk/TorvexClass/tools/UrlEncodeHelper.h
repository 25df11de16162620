#pragma once

#include <string>

/// Return the upper-case hexadecimal digit of a number below 16, and the number that a digit in either case
/// stands for. Anything else gives a meaningless result.
char ToHex(unsigned char number);
unsigned char FromHex(unsigned char digit);

/// Encodes any bytes for a URL's query or a form's body, and decodes them again.
class UrlEncodeHelper {
public:
    /// Turns a space into "+" and every byte other than ASCII letters, digits and "-._~" into "%" and two
    /// upper-case hexadecimal digits.
    static std::string url_encode(const std::string& text);
    /// Reverses url_encode(). A "%" that is followed by fewer than two characters is copied with them.
    static std::string url_decode(const std::string& text);
};
