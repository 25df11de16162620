#include "engine_ext/localization/LanguageMatch.h"

#include <strings.h>

#include <algorithm>

namespace {

/// The parts of a code such as "zh-Hant-TW". All but the language may be missing.
struct Parts {
    std::string_view language;
    std::string_view script;
    std::string_view region;
};

/// Cuts the first part off the code and returns it.
std::string_view takePart(std::string_view* code) {
    const std::string_view part = code->substr(0, code->find_first_of("-_"));
    code->remove_prefix(std::min(part.size() + 1, code->size()));
    return part;
}

Parts split(std::string_view code) {
    constexpr size_t scriptLength = 4;
    Parts parts;
    parts.language = takePart(&code);
    parts.region = takePart(&code);
    if (parts.region.size() == scriptLength) {
        parts.script = parts.region;
        parts.region = takePart(&code);
    }
    return parts;
}

bool areSame(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

}  // namespace

int rankLanguage(std::string_view code, std::string_view other) {
    enum { OtherLanguage, OtherRegion, SameScript, SameLanguage, SameRegion, Same };
    if (areSame(code, other))
        return Same;
    const Parts wanted = split(code), offered = split(other);
    if (!areSame(wanted.language, offered.language))
        return OtherLanguage;
    if (offered.region.empty() && offered.script.empty())
        return SameLanguage;
    if (!offered.region.empty() && areSame(wanted.region, offered.region))
        return SameRegion;
    return !offered.script.empty() && areSame(wanted.script, offered.script) ? SameScript : OtherRegion;
}
