#pragma once

#include <cctype>
#include <string_view>

/// Returns the best entry for `code` in a map keyed by language code. Tries the exact code, then the language
/// without its region ("pt" for "pt-BR"), then another region of that language ("pt-PT"), and finally
/// English. Returns null if the map has none of these.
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
            // A longer language code is not a regional variant: "fil" must not match "fi".
            if (other.size() == language.size() ||
                !std::isalpha(static_cast<unsigned char>(other[language.size()])))
                return &entry->second;
        }
    }
    const auto english = byLanguage.find(std::string_view("en"));
    return english == byLanguage.end() ? nullptr : &english->second;
}
