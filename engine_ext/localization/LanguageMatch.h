#pragma once

#include <cctype>
#include <string_view>

/// The entry that fits a language best in a map by language code: the code's own, that of its language
/// without region ("pt" for "pt-BR"), another region's ("pt-PT"), or English. Null when there is none of
/// them.
template <typename Map>
const typename Map::mapped_type* findForLanguage(const Map& byLanguage, std::string_view code) {
    if (const auto found = byLanguage.find(code); found != byLanguage.end())
        return &found->second;

    const std::string_view language = code.substr(0, code.find('-'));
    if (!language.empty()) {
        for (auto entry = byLanguage.lower_bound(language); entry != byLanguage.end(); ++entry) {
            const std::string_view other = entry->first;
            if (!other.starts_with(language))
                break;
            // "fil" is no region of "fi".
            if (other.size() == language.size() ||
                !std::isalpha(static_cast<unsigned char>(other[language.size()])))
                return &entry->second;
        }
    }
    const auto english = byLanguage.find(std::string_view("en"));
    return english == byLanguage.end() ? nullptr : &english->second;
}
