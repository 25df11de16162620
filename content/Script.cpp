/*
 * Reads statement files and expands the small pattern language in their words, and supplies the
 * text and file helpers for this. readStatements only gathers words; expandPatterns later turns
 * one such statement into several. For that, choose lists the alternatives of the name, fillIn
 * puts the chosen values into each word and calculates its brackets, and choose then expands the
 * patterns of the result. Mistakes are reported by throwing an Error.
 */
#include "content/Script.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <sstream>

#include "engine/base/Strings.h"

namespace content {

namespace {

/// A word in which every pattern has been replaced by one of its alternatives.
struct Choice {
    std::string word;
    /// The value of each alternative that was chosen.
    Words values;
};

/// The text before, between and after a pair of brackets.
struct Bracketed {
    std::string before;
    std::string inside;
    std::string after;
};

// Cuts at the first opening bracket and the first closing one after it, so pairs cannot be nested.
// Callers check beforehand that there is an opening bracket.
Bracketed cutAt(const std::string& word, char opening, char closing) {
    const size_t begin = word.find(opening);
    const size_t end = word.find(closing, begin);
    if (end == std::string::npos)
        throw Error(engine::format("\"%s\" lacks a %c", word.c_str(), closing));
    return {word.substr(0, begin), word.substr(begin + 1, end - begin - 1), word.substr(end + 1)};
}

/// Calculates from left to right. Any number may have a sign.
float calculate(const std::string& term) {
    // The added plus gives the first number an operation like the others. There is no precedence:
    // "2*90-45" gives 0 + 2, then 180, then 135, while "1+2*3" gives 9. An empty term throws,
    // because the plus then lacks its operand.
    std::istringstream stream("+" + term);
    float result = 0;
    for (char operation = 0; stream >> operation;) {
        float operand = 0;
        if (!(stream >> operand) || std::string_view("+-*/").find(operation) == std::string_view::npos)
            throw Error("\"" + term + "\" cannot be calculated");
        if (operation == '*')
            result *= operand;
        else if (operation == '/')
            result /= operand;
        else
            result += operation == '+' ? operand : -operand;
    }
    return result;
}

Words listAlternatives(const std::string& pattern) {
    Words alternatives;
    for (const std::string& item : engine::split(pattern, ',')) {
        const size_t dots = item.find("..");
        if (dots == std::string::npos) {
            alternatives.push_back(item);
            continue;
        }
        // Both ends are included, so "1..3" gives 1, 2 and 3. Fractions are cut off, and leading
        // zeros are lost.
        const int last = int(toNumber(item.substr(dots + 2)));
        for (int number = int(toNumber(item.substr(0, dots))); number <= last; ++number)
            alternatives.push_back(std::to_string(number));
    }
    return alternatives;
}

// Expands the first pattern and leaves the rest of the word to a recursive call, so the leftmost
// pattern varies slowest. "a{1,2}b{x:7,y}" gives a1bx, a1by, a2bx and a2by, with the values (1,
// 7), (1, y), (2, 7) and (2, y). A word without patterns gives itself with no values, which ends
// the recursion.
std::vector<Choice> choose(const std::string& word) {
    if (word.find('{') == std::string::npos)
        return {{word, {}}};
    const Bracketed cut = cutAt(word, '{', '}');
    std::vector<Choice> choices;
    for (const std::string& alternative : listAlternatives(cut.inside)) {
        const Words nameAndValue = engine::split(alternative, ':');
        for (Choice rest : choose(cut.after)) {
            rest.word = cut.before + nameAndValue.front() + rest.word;
            // Without a colon, front and back are the same item, so it is both name and value.
            rest.values.insert(rest.values.begin(), nameAndValue.back());
            choices.push_back(std::move(rest));
        }
    }
    return choices;
}

}  // namespace

Words splitWords(const std::string& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), std::istream_iterator<std::string>()};
}

// The search resumes behind the inserted text, so a replacement that contains `from` is not
// replaced again. `from` must not be empty.
std::string replaceAll(std::string text, const std::string& from, const std::string& to) {
    for (size_t at = text.find(from); at != std::string::npos; at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

float toNumber(const std::string& word) {
    char* end = nullptr;
    const float number = std::strtof(word.c_str(), &end);
    // strtof stops at the first character it cannot use, so "12px" leaves a rest and is refused.
    // An empty word leaves none and needs its own check.
    if (word.empty() || *end != '\0')
        throw Error("\"" + word + "\" is not a number");
    return number;
}

// Text without patterns gives a single, empty combination.
std::vector<Words> listCombinations(const std::string& text) {
    std::vector<Words> combinations;
    for (const Choice& choice : choose(text))
        combinations.push_back(choice.values);
    return combinations;
}

// The values must go in first, since calculate understands only numbers and operators. "x[$1*10]"
// with the value 2 becomes "x[2*10]" and then "x20".
std::string fillIn(std::string text, const Words& values) {
    for (size_t i = 0; i < values.size(); ++i)
        text = replaceAll(text, "$" + std::to_string(i + 1), values[i]);
    while (text.find('[') != std::string::npos) {
        const Bracketed cut = cutAt(text, '[', ']');
        text = cut.before + engine::format("%g", calculate(cut.inside)) + cut.after;
    }
    return text;
}

std::vector<Words> expandPatterns(const Words& words, size_t nameIndex) {
    if (nameIndex >= words.size())
        throw Error("a name is missing");
    std::vector<Words> statements;
    for (const Choice& name : choose(words[nameIndex])) {
        Words& statement = statements.emplace_back();
        for (size_t i = 0; i < words.size(); ++i) {
            // Filling in before choosing lets a pattern depend on the name: with 3 as the first
            // value, "{1..$1}" gives the words 1, 2 and 3.
            for (const Choice& choice : choose(fillIn(i == nameIndex ? name.word : words[i], name.values)))
                statement.push_back(choice.word);
        }
    }
    return statements;
}

std::vector<Statement> readStatements(const std::string& path) {
    std::vector<Statement> statements;
    int number = 0;
    for (const std::string& line : engine::split(readFile(path), '\n')) {
        // Skipped lines count too, so that places match the file.
        ++number;
        const Words words = splitWords(line);
        if (words.empty() || words.front().starts_with('#'))
            continue;
        // A line starts with its first word only if it is not indented. An indented line at the
        // very beginning still opens a statement, as there is none to continue.
        if (statements.empty() || line.starts_with(words.front()))
            statements.push_back({{}, engine::format("%s:%d", path.c_str(), number)});
        Words& statement = statements.back().words;
        statement.insert(statement.end(), words.begin(), words.end());
    }
    return statements;
}

std::string readFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw Error(path + " cannot be read");
    return {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
}

void writeFile(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    file << bytes;
    // Closing flushes the remaining bytes, so the one check below covers opening, writing and
    // flushing.
    file.close();
    if (!file)
        throw Error(path + " cannot be written");
}

}  // namespace content
