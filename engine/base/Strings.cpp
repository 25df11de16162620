/*
 * Formats text in the manner of printf and cuts text into parts. The trimming and path functions
 * return views into their argument, so the caller must keep that text alive, while the splitting
 * functions return copies.
 */
#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdio>

namespace engine {

std::string format(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    std::string text = formatList(format, arguments);
    va_end(arguments);
    return text;
}

std::string formatList(const char* format, va_list arguments) {
    // The first vsnprintf uses up `arguments`, so a second pass needs its own copy.
    va_list again;
    va_copy(again, arguments);
    char shortText[256];
    const int length = std::vsnprintf(shortText, sizeof shortText, format, arguments);
    std::string text;
    // The buffer holds 255 characters and the terminator, so a length of 256 needs the second
    // pass. A negative length, which reports an error, gives "".
    if (length >= static_cast<int>(sizeof shortText)) {
        text.resize(static_cast<size_t>(length));
        std::vsnprintf(text.data(), text.size() + 1, format, again);
    } else if (length > 0) {
        text.assign(shortText, static_cast<size_t>(length));
    }
    va_end(again);
    return text;
}

std::vector<std::string> split(std::string_view text, char separator) {
    return splitAtAny(text, {&separator, 1});
}

std::vector<std::string> splitAtAny(std::string_view text, std::string_view separators) {
    std::vector<std::string> parts;
    size_t end;
    while ((end = text.find_first_of(separators)) != std::string_view::npos) {
        parts.emplace_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    parts.emplace_back(text);
    return parts;
}

std::string_view trim(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    // For text of blanks only, min() turns npos into the full length, and below npos + 1 wraps to
    // 0, so the result is empty.
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

std::string_view lastPathComponent(std::string_view path) {
    // Without a "/", npos + 1 wraps to 0 and the whole path remains.
    return path.substr(path.rfind('/') + 1);
}

std::string_view directoryOf(std::string_view path) {
    return path.substr(0, path.rfind('/') + 1);
}

}  // namespace engine
