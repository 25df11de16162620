#pragma once

#include <string_view>
#include <utility>

/// How well something for one language serves a player who has another, from worst to best. It does not at
/// all if that is OtherLanguage.
enum LanguageRank { OtherLanguage, OtherRegion, SameLanguage, SameRegion, SameCode };

/// Returns how well something for the language `other` serves a player whose language is `code`. From best to
/// worst, "zh-Hant-TW" matches itself, its language and region ("zh-TW"), the language ("zh") and other
/// regions ("zh-CN"). Capitals make no difference, nor does it matter whether a language has its old or its
/// new code ("in" or "id").
LanguageRank rankLanguage(std::string_view code, std::string_view other);
/// Returns true if both codes name the same script, such as "Hant".
bool haveSameScript(std::string_view code, std::string_view other);

/// Returns the entry that serves `code` best in a map keyed by language code, or the end if none does. Of
/// two that serve it equally, that is the one with the same script. Leaves out those whose code does not meet
/// the condition.
template <typename Map, typename Condition>
typename Map::const_iterator findNearestLanguage(const Map& byLanguage, std::string_view code,
                                                 Condition isWanted) {
    auto nearest = byLanguage.end();
    std::pair best(OtherLanguage, true);
    for (auto entry = byLanguage.begin(); entry != byLanguage.end(); ++entry) {
        const std::pair rank(rankLanguage(code, entry->first), haveSameScript(code, entry->first));
        if (rank > best && isWanted(entry->first)) {
            nearest = entry;
            best = rank;
        }
    }
    return nearest;
}

/// Returns what serves `code` best in a map keyed by language code, or else what it has for English. Returns
/// null if it has neither.
template <typename Map>
const typename Map::mapped_type* findForLanguage(const Map& byLanguage, std::string_view code) {
    auto found = findNearestLanguage(byLanguage, code, [](const auto&) { return true; });
    if (found == byLanguage.end())
        found = byLanguage.find(std::string_view("en"));
    return found == byLanguage.end() ? nullptr : &found->second;
}
