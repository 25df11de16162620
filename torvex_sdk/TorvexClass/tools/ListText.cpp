#include "torvex_sdk/TorvexClass/tools/ListText.h"

#include <sstream>
#include <type_traits>

#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace {

constexpr char separator = '*';

/// Returns a text as it stands in a list. Only one that could be misread there is encoded.
std::string toPart(const std::string& text) {
    const bool isClear = text.find(separator) == std::string::npos && text.find('%') == std::string::npos;
    return isClear ? text : UrlEncodeHelper::url_encode(text);
}

/// Reverses toPart(). Older versions of the app have stored all texts as they are.
std::string fromPart(const std::string& part) {
    const std::string text = UrlEncodeHelper::url_decode(part);
    return toPart(text) == part ? text : part;
}

}  // namespace

template <typename T>
std::vector<T> string2Vector(const std::string& text) {
    std::vector<T> values;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, separator);) {
        if constexpr (std::is_same_v<T, std::string>) {
            values.push_back(fromPart(part));
        } else {
            T value{};
            std::istringstream(part) >> value;
            values.push_back(value);
        }
    }
    return values;
}

template <typename T>
std::string vector2StringNoParen(const std::vector<T>& values) {
    std::ostringstream text;
    for (size_t i = 0; i < values.size(); i++) {
        if (i > 0)
            text << separator;
        if constexpr (std::is_same_v<T, std::string>)
            text << toPart(values[i]);
        else
            text << values[i];
    }
    return text.str();
}

template std::vector<int> string2Vector(const std::string&);
template std::vector<float> string2Vector(const std::string&);
template std::vector<std::string> string2Vector(const std::string&);
template std::string vector2StringNoParen(const std::vector<int>&);
template std::string vector2StringNoParen(const std::vector<float>&);
template std::string vector2StringNoParen(const std::vector<std::string>&);
