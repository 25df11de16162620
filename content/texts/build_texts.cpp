// Writes the texts that are translated in scripts like texts.txt, which explains its own statements: those of
// the code into one file for each language, and those of the scenes into one table.
//
//     build_texts CODE_SCRIPT SCENE_SCRIPT FOLDER

#include <algorithm>
#include <cstdio>
#include <map>

#include "content/Script.h"
#include "content/texts/Languages.h"
#include "engine/base/Value.h"
#include "engine/files/FileUtils.h"

namespace {

using namespace content;

/// The texts of each language, by key.
using TextsByLanguage = std::map<std::string, engine::ValueMap>;

/// A line may break at it.
constexpr char zeroWidthSpace[] = "\u200B";

void requireLanguage(const std::string& name, const std::string& place) {
    require(std::any_of(languages().begin(), languages().end(),
                        [&](const Language& language) { return language.name == name; }),
            place + ": " + name + " is no language");
}

TextsByLanguage readTexts(const std::string& script) {
    TextsByLanguage texts;
    Words keys;
    for (const auto& [words, place] : readStatements(script)) {
        if (words.size() < 2)
            throw Error(place + ": nothing follows " + words[0]);
        if (words[0] == "key") {
            keys.assign(words.begin() + 1, words.end());
            continue;
        }
        requireLanguage(words[0], place);
        std::string text = words[1];
        for (size_t i = 2; i < words.size(); i++)
            text += " " + words[i];
        text = replaceAll(text, "|", zeroWidthSpace);
        for (const std::string& key : keys) {
            if (!texts[words[0]].emplace(key, text).second)
                throw Error(place + ": " + key + " has that language already");
        }
    }
    return texts;
}

void write(const engine::ValueMap& texts, const std::string& path) {
    require(engine::FileUtils::getInstance()->writeValueMapToFile(texts, path), path + " cannot be written");
}

/// Writes the file of each language.
void writeCodeTexts(TextsByLanguage texts, const std::string& folder) {
    const engine::ValueMap english = texts["english"];
    for (const Language& language : languages()) {
        // The game reads only the file of the device's language, so English fills its gaps here.
        engine::ValueMap& own = texts[language.name];
        own.insert(english.begin(), english.end());
        write(own, folder + "/lan_" + language.name + ".plist");
    }
}

/// Writes the table that scenes look their texts up in, by key and then by the code of the language.
void writeSceneTexts(const TextsByLanguage& texts, const std::string& folder) {
    std::map<std::string, engine::ValueMap> byKey;
    for (const Language& language : languages()) {
        const auto own = texts.find(language.name);
        if (own == texts.end())
            continue;
        for (const auto& [key, text] : own->second) {
            for (const std::string& code : language.codes)
                byKey[key].emplace(code, text);
        }
    }
    engine::ValueMap table;
    for (auto& [key, byCode] : byKey)
        table.emplace(key, std::move(byCode));
    write({{"localization", engine::Value(std::move(table))}}, folder + "/" + sceneTexts);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::fputs("usage: build_texts CODE_SCRIPT SCENE_SCRIPT FOLDER\n", stderr);
        return 2;
    }
    try {
        const TextsByLanguage codeTexts = readTexts(arguments[1]);
        writeCodeTexts(codeTexts, arguments[3]);
        // Scenes also have labels for texts of the code.
        TextsByLanguage texts = readTexts(arguments[2]);
        for (const auto& [language, own] : codeTexts)
            texts[language].insert(own.begin(), own.end());
        writeSceneTexts(texts, arguments[3]);
    } catch (const Error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    return 0;
}
