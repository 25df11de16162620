// Writes one file of texts for each language of a script like texts.txt, which explains its own statements.
//
//     build_texts SCRIPT FOLDER

#include <cstdio>
#include <map>

#include "content/Script.h"
#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"

namespace {

using namespace content;

/// The texts of each language, by key.
using Languages = std::map<std::string, engine::ValueMap>;

Languages readLanguages(const std::string& script) {
    Languages languages;
    Words keys;
    for (const auto& [words, place] : readStatements(script)) {
        if (words.size() < 2)
            throw Error(place + ": nothing follows " + words[0]);
        if (words[0] == "key") {
            keys.assign(words.begin() + 1, words.end());
            continue;
        }
        std::string text = words[1];
        for (size_t i = 2; i < words.size(); i++)
            text += " " + words[i];
        for (const std::string& key : keys) {
            if (!languages[words[0]].emplace(key, text).second)
                throw Error(place + ": " + key + " has that language already");
        }
    }
    return languages;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::fputs("usage: build_texts SCRIPT FOLDER\n", stderr);
        return 2;
    }
    try {
        Languages languages = readLanguages(arguments[1]);
        const engine::ValueMap english = languages["english"];
        for (auto& [language, texts] : languages) {
            // The game reads only the file of the device's language, so English fills its gaps here.
            texts.insert(english.begin(), english.end());
            const std::string path = std::string(arguments[2]) + "/lan_" + language + ".plist";
            if (!engine::FileUtils::getInstance()->writeValueMapToFile(texts, path))
                throw Error(path + " cannot be written");
        }
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
