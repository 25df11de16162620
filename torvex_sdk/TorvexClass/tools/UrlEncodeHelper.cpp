#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

#include <string_view>

namespace {

constexpr std::string_view plainCharacters =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-._~";

}  // namespace

char ToHex(unsigned char number) {
    return static_cast<char>(number < 10 ? '0' + number : 'A' + number - 10);
}

unsigned char FromHex(unsigned char digit) {
    if (digit >= 'A' && digit <= 'Z')
        return digit - 'A' + 10;
    if (digit >= 'a' && digit <= 'z')
        return digit - 'a' + 10;
    return digit - '0';
}

std::string UrlEncodeHelper::url_encode(const std::string& text) {
    std::string encoded;
    for (const char character : text) {
        const auto byte = static_cast<unsigned char>(character);
        if (plainCharacters.find(character) != std::string_view::npos)
            encoded += character;
        else if (character == ' ')
            encoded += '+';
        else
            encoded.append({'%', ToHex(byte >> 4), ToHex(byte & 15)});
    }
    return encoded;
}

std::string UrlEncodeHelper::url_decode(const std::string& text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); i++) {
        if (text[i] == '%' && i + 2 < text.size()) {
            decoded += static_cast<char>(FromHex(text[i + 1]) * 16 + FromHex(text[i + 2]));
            i += 2;
        } else if (text[i] == '%') {
            return decoded.append(text, i);
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}
