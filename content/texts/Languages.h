#pragma once

#include <string>
#include <vector>

namespace content {

/// A language that the game is translated into.
struct Language {
    /// Its name in the scripts of texts, and in the name of its file.
    const char* name;
    /// The codes that a phone may use for it.
    std::vector<std::string> codes;
    /// Whether the typefaces of the bitmap fonts have its letters. The device's fonts serve the others.
    bool hasLettering;
};

/// The file of the scenes' texts.
constexpr char sceneTexts[] = "scene_texts.plist";

inline const std::vector<Language>& languages() {
    static const std::vector<Language> all = {
        {"arabic", {"ar"}, false},          {"bulgarian", {"bg"}, false},      {"chinese", {"zh"}, false},
        {"english", {"en"}, true},          {"filipino", {"tl", "fil"}, true}, {"french", {"fr"}, true},
        {"german", {"de"}, true},           {"hindi", {"hi"}, false},          {"hungarian", {"hu"}, true},
        {"indonesian", {"in", "id"}, true}, {"italian", {"it"}, true},         {"japanese", {"ja"}, false},
        {"korean", {"ko"}, false},          {"malay", {"ms"}, true},           {"polish", {"pl"}, true},
        {"portuguese", {"pt"}, true},       {"romanian", {"ro"}, true},        {"russian", {"ru"}, false},
        {"spanish", {"es"}, true},          {"thai", {"th"}, false},           {"turkish", {"tr"}, true},
        {"ukrainian", {"uk"}, false},       {"vietnamese", {"vi"}, false}};
    return all;
}

}  // namespace content
