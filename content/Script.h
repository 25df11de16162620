#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace content {

/// A mistake in the content's sources, or a file that cannot be read or written. It ends the tool that meets
/// it.
class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// Throws an Error with the complaint unless the condition holds.
inline void require(bool condition, const std::string& complaint) {
    if (!condition)
        throw Error(complaint);
}

/// Runs `step`, and puts the place before the message of any Error.
template <typename Step>
void at(const std::string& place, Step step) {
    try {
        step();
    } catch (const Error& error) {
        throw Error(place + ": " + error.what());
    }
}

using Words = std::vector<std::string>;

/// One statement of a frame list or a figure script, with its patterns expanded.
struct Statement {
    Words words;
    /// "FILE:LINE", for error messages.
    std::string place;
};

/// Splits the text at white space.
Words splitWords(const std::string& text);

/// Returns the text with every occurrence of `from` replaced.
std::string replaceAll(std::string text, const std::string& from, const std::string& to);

/// Parses a number. Throws an Error if the word is anything else.
float toNumber(const std::string& word);

/// Returns each combination of the alternatives that the patterns in `text` list, as one value per pattern.
std::vector<Words> listCombinations(const std::string& text);

/// Replaces `$1`, `$2` and so on by the values, and then each calculation in square brackets by its result.
std::string fillIn(std::string text, const Words& values);

/// Expands the patterns of one statement.
///
/// `{a,b}` and `{1..6}` list alternatives. In the word at index `nameIndex` they give one statement each, in
/// which `$1`, `$2` and so on stand for the alternatives that were chosen; `{a:b}` puts a into the name and b
/// into `$1`. In any other word they give one word each, and none if a range runs backwards. `[$1*90-45]` is
/// replaced by its value, calculated from left to right.
std::vector<Words> expandPatterns(const Words& words, size_t nameIndex);

/// Reads a file of statements, one on each line, without expanding them. A line that begins with white space
/// continues the statement before it. Empty lines and lines that begin with "#" are skipped.
std::vector<Statement> readStatements(const std::string& path);

/// These throw an Error if they fail.
std::string readFile(const std::string& path);
void writeFile(const std::string& path, const std::string& bytes);

}  // namespace content
