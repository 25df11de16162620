/*
 * Reads patterns and fillings from files of statements. In a pattern file the word "pattern" opens
 * a new entry through readHead, and the statements after it go through readLine into that last
 * entry until another opens. A filling takes a single statement. The parsing runs inside at(),
 * which is given the place of the statement at hand.
 */
#include "content/levels/Pattern.h"

#include "Classes/board/level/LevelFormat.h"
#include "content/levels/Tokens.h"
#include "engine/base/Strings.h"

namespace content {

namespace {

LevelKind parseKind(const std::string& word) {
    constexpr std::pair<const char*, LevelKind> kinds[] = {
        {"normal", LevelKind::Normal}, {"animal", LevelKind::Animal}, {"monster", LevelKind::Monster}};
    for (const auto& [name, kind] : kinds) {
        if (word == name)
            return kind;
    }
    throw Error("\"" + word + "\" is not a kind of level");
}

Pattern readHead(const Statement& statement) {
    const Words& words = statement.words;
    require(words.size() > 4, "a pattern begins with \"pattern NAME KIND FROM ROLE...\"");
    Pattern pattern;
    pattern.name = words[1];
    pattern.kind = parseKind(words[2]);
    pattern.from = toInteger(words[3], 1, level_format::levelCount);
    pattern.place = statement.place;
    // The role "box?" is stored as "box" with optional set.
    for (auto role = words.begin() + 4; role != words.end(); ++role)
        pattern.zones.push_back({replaceAll(*role, "?", ""), role->ends_with('?')});
    return pattern;
}

void readLine(const Words& words, Pattern& pattern) {
    // A colon anywhere makes this a line of the level's text, so a token in a grid row cannot
    // contain one.
    if (const std::string line = joinWords(words); line.find(':') != std::string::npos) {
        pattern.lines.push_back(line);
        return;
    }
    // Comparing with the first row is enough to keep the grid rectangular.
    require(pattern.rows.empty() || words.size() == pattern.rows[0].size(), "the rows differ in length");
    pattern.rows.push_back(words);
}

}  // namespace

std::vector<Pattern> readPatterns(const std::string& file) {
    std::vector<Pattern> patterns;
    for (const Statement& statement : readStatements(file)) {
        at(statement.place, [&] {
            // An empty list also leads to readHead, so patterns.back() has an entry to refer to.
            if (statement.words[0] == "pattern" || patterns.empty())
                patterns.push_back(readHead(statement));
            else
                readLine(statement.words, patterns.back());
        });
    }
    // Whether a pattern has rows is known only when the next one begins or the file ends. The
    // check therefore waits for the loop, and adds the place itself because it runs outside at().
    for (const Pattern& pattern : patterns)
        require(!pattern.rows.empty(), pattern.place + ": the pattern has no rows");
    return patterns;
}

std::vector<Filling> readFillings(const std::string& file) {
    std::vector<Filling> fillings;
    for (const Statement& statement : readStatements(file)) {
        at(statement.place, [&] {
            Words words = statement.words;
            require(words.size() >= 3, "a filling is written as \"PIECE FROM ROLES LINES\"");
            const int from = toInteger(words[1], 1, level_format::levelCount);
            const Words roles = engine::split(words[2], ',');
            // Takes out FROM and ROLES, which have been read by now: "B 12 a,b x:1" leaves "B
            // x:1".
            words.erase(words.begin() + 1, words.begin() + 3);
            fillings.push_back({from, roles, words, statement.place});
        });
    }
    return fillings;
}

std::string joinWords(const Words& words) {
    std::string text;
    for (const std::string& word : words)
        text += (text.empty() ? "" : " ") + word;
    return text;
}

}  // namespace content
