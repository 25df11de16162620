#include "engine_ext/localization/LanguageMatch.h"

#include <strings.h>

#include <algorithm>

namespace {

/// The parts of a code such as "zh-Hant-TW". Script and region may be missing.
struct Parts {
    std::string_view language;
    std::string_view script;
    std::string_view region;
};

bool areSame(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

/// Cuts the first part off the code and returns it.
std::string_view takePart(std::string_view* code) {
    const std::string_view part = code->substr(0, code->find_first_of("-_"));
    code->remove_prefix(std::min(part.size() + 1, code->size()));
    return part;
}

/// Returns the new code of a language that has two. Phones and tables may have either.
std::string_view newCodeOf(std::string_view language) {
    constexpr std::string_view renamed[][2] = {{"in", "id"}, {"iw", "he"}, {"tl", "fil"}};
    for (const auto& [old, current] : renamed) {
        if (areSame(language, old))
            return current;
    }
    return language;
}

Parts split(std::string_view code) {
    constexpr size_t scriptLength = 4;
    Parts parts;
    parts.language = newCodeOf(takePart(&code));
    parts.region = takePart(&code);
    if (parts.region.size() == scriptLength) {
        parts.script = parts.region;
        parts.region = takePart(&code);
    }
    return parts;
}

}  // namespace

bool haveSameScript(std::string_view code, std::string_view other) {
    const std::string_view script = split(code).script;
    return !script.empty() && areSame(script, split(other).script);
}

LanguageRank rankLanguage(std::string_view code, std::string_view other) {
    if (areSame(code, other))
        return SameCode;
    const Parts wanted = split(code), offered = split(other);
    if (!areSame(wanted.language, offered.language))
        return OtherLanguage;
    if (offered.region.empty())
        return SameLanguage;
    return areSame(wanted.region, offered.region) ? SameRegion : OtherRegion;
}
