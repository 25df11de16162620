/*
 * Parses the text form of a bitmap font description, where each line is a kind followed by
 * key=value pairs. The text is cut into lines, and the first word of a line picks the function
 * that walks through its pairs and stores those it knows. Unknown kinds and keys are skipped and
 * unreadable numbers count as 0, so parsing fails only if there is no line height or no page at
 * the end.
 */
#include "engine/label/BitmapFontFile.h"

#include <charconv>

namespace engine {

namespace {

// Page ids must be below this, because an id decides how long the list of pages becomes.
constexpr size_t mostPages = 64;

// Iterates over the key=value pairs of one line. Values may be in double quotes.
class Attributes {
public:
    // Keeps views into the line, so the text must outlive this object. A copy has its own
    // position.
    explicit Attributes(std::string_view line) : rest_(line) {}

    // Advances to the next pair. Returns false at the end of the line.
    bool next() {
        // From " id=65 x=2" this takes the key "id" and the value "65" and leaves "x=2". Spaces
        // around the equals sign are not allowed for: "id = 5" gives the key "id ", which matches
        // no name.
        const size_t begin = rest_.find_first_not_of(" \t");
        const size_t equals = rest_.find('=', begin);
        if (begin == std::string_view::npos || equals == std::string_view::npos)
            return false;
        key_ = rest_.substr(begin, equals - begin);
        rest_.remove_prefix(equals + 1);
        isQuoted_ = rest_.starts_with('"');
        if (isQuoted_)
            rest_.remove_prefix(1);
        // A quoted value may contain spaces and ends at the next quote. If that is missing, the
        // value is the rest of the line and quoted() returns "".
        const size_t end = rest_.find_first_of(isQuoted_ ? "\"" : " \t");
        isClosed_ = end != std::string_view::npos;
        value_ = rest_.substr(0, end);
        rest_.remove_prefix(isClosed_ ? end + 1 : rest_.size());
        return true;
    }

    bool is(std::string_view key) const { return key_ == key; }
    // Returns the value if it is enclosed in quotes, otherwise "".
    std::string_view quoted() const { return isQuoted_ && isClosed_ ? value_ : std::string_view(); }
    std::string_view text() const { return value_; }
    int number() const { return numberIn(value_); }
    // Returns the second of two comma-separated numbers, or 0 if there is no comma.
    int secondNumber() const {
        // For "1,2" this gives 2, while number() stops at the comma and gives 1.
        const size_t comma = value_.find(',');
        return comma == std::string_view::npos ? 0 : numberIn(value_.substr(comma + 1));
    }

private:
    // Returns 0 if the text is not a number or is out of range.
    static int numberIn(std::string_view text) {
        int number = 0;
        // Leaves `number` at 0 on failure. Digits at the start are enough, so "12px" gives 12.
        std::from_chars(text.data(), text.data() + text.size(), number);
        return number;
    }

    std::string_view rest_;
    std::string_view key_;
    std::string_view value_;
    bool isQuoted_ = false;
    bool isClosed_ = false;
};

void readInfo(Attributes line, BitmapFontFile* font) {
    while (line.next()) {
        if (line.is("face")) {
            font->faceName = line.quoted();
        } else if (line.is("size")) {
            font->fontSize = line.number();
        } else if (line.is("spacing")) {
            font->spacingX = line.number();
            font->spacingY = line.secondNumber();
        }
    }
}

void readCommon(Attributes line, BitmapFontFile* font) {
    while (line.next()) {
        if (line.is("lineHeight"))
            font->lineHeight = line.number();
        else if (line.is("base"))
            font->base = line.number();
    }
}

// The id must come before the file name, which otherwise goes to page 0. If id 2 comes first, the
// list grows to three entries, and the names of 0 and 1 stay empty until their own lines are read.
// A negative id turns into a huge size_t and fails the test against mostPages.
void readPage(Attributes line, BitmapFontFile* font) {
    size_t id = 0;
    while (line.next()) {
        if (line.is("id")) {
            id = static_cast<size_t>(line.number());
        } else if (line.is("file") && id < mostPages) {
            font->pages.resize(std::max(font->pages.size(), id + 1));
            font->pages[id] = line.text();
        }
    }
}

void readLetter(Attributes line, BitmapFontFile* font) {
    // Stays negative if the line has no id, and the letter is then dropped.
    int id = -1;
    LetterDefinition letter;
    while (line.next()) {
        const auto number = static_cast<float>(line.number());
        if (line.is("id"))
            id = line.number();
        else if (line.is("x"))
            letter.U = number;
        else if (line.is("y"))
            letter.V = number;
        else if (line.is("width"))
            letter.width = number;
        else if (line.is("height"))
            letter.height = number;
        else if (line.is("xoffset"))
            letter.offsetX = number;
        else if (line.is("yoffset"))
            letter.offsetY = number;
        else if (line.is("xadvance"))
            letter.xAdvance = line.number();
        else if (line.is("page"))
            letter.textureID = line.number();
        else if (line.is("letter"))
            break;  // The letter itself follows, and may be a quote.
    }
    // The page number is stored unchecked, and the atlas tests it when the letter is used.
    if (id >= 0)
        font->letters.emplace_back(static_cast<char32_t>(id), letter);
}

void readKerning(Attributes line, BitmapFontFile* font) {
    int first = 0, second = 0, amount = 0;
    while (line.next()) {
        if (line.is("first"))
            first = line.number();
        else if (line.is("second"))
            second = line.number();
        else if (line.is("amount"))
            amount = line.number();
    }
    // The order of the pair matters, as the atlas looks it up by left and right character. If a
    // pair is repeated, the last amount counts.
    font->kernings[{static_cast<char32_t>(first), static_cast<char32_t>(second)}] = amount;
}

}  // namespace

// Adds to what the object already holds, so it should be called on a new one.
bool BitmapFontFile::parse(std::string_view text) {
    while (!text.empty()) {
        // A "\r\n" yields an additional empty line, which is skipped below because it has no
        // space.
        const size_t end = text.find_first_of("\r\n");
        const std::string_view line = text.substr(0, end);
        text.remove_prefix(end == std::string_view::npos ? text.size() : end + 1);

        const size_t space = line.find(' ');
        if (space == std::string_view::npos)
            continue;
        // The whole word is compared, so a line such as "chars count=95" is not taken for a
        // letter.
        const std::string_view kind = line.substr(0, space);
        const Attributes attributes(line.substr(space));
        if (kind == "char")
            readLetter(attributes, this);
        else if (kind == "kerning")
            readKerning(attributes, this);
        else if (kind == "page")
            readPage(attributes, this);
        else if (kind == "info")
            readInfo(attributes, this);
        else if (kind == "common")
            readCommon(attributes, this);
    }
    return lineHeight > 0 && !pages.empty();
}

}  // namespace engine
