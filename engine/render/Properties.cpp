/*
 * Parses a small text format of "key = value" lines and nested "type id { ... }" blocks into a
 * tree, and converts values on request. The parser is a recursive descent over one string with a
 * single position, `at_`, that only moves forward; an error at any depth makes the whole parse
 * fail. Values are stored as text, and the typed getters parse them anew on each call through
 * find() and parseNumbers(), so a number's type depends only on how many entries its list has.
 */
#include "engine/render/Properties.h"

#include <fast_float/fast_float.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace engine {

namespace {

bool isSpace(char c) {
    return c == ' ' || c == '\t' || c == '\r' || c == '\n';
}

bool isMark(char c) {
    return c == '=' || c == '{' || c == '}';
}

std::string_view trimmed(std::string_view text) {
    while (!text.empty() && isSpace(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && isSpace(text.back()))
        text.remove_suffix(1);
    return text;
}

// Parses a comma-separated list of numbers. Returns an empty vector if any entry is not a finite number.
std::vector<float> parseNumbers(std::string_view text) {
    // With "1, 2" the first turn reads "1" up to the comma and the second reads " 2", finds no
    // comma and returns both. A trailing comma, as in "1, 2,", leaves an empty entry and so
    // rejects the list.
    std::vector<float> numbers;
    for (;;) {
        const size_t comma = text.find(',');
        const std::string_view entry = trimmed(text.substr(0, comma));
        float number = 0;
        // Reads a point as the decimal separator whatever the locale. Comparing `end` rejects
        // leftovers such as the "f" in "1.5f", and the finite check rejects "inf" and "nan", which
        // from_chars accepts.
        const auto [end, error] = fast_float::from_chars(entry.data(), entry.data() + entry.size(), number);
        if (error != std::errc() || end != entry.data() + entry.size() || !std::isfinite(number))
            return {};
        numbers.push_back(number);
        if (comma == std::string_view::npos)
            return numbers;
        text.remove_prefix(comma + 1);
    }
}

}  // namespace

// Parses one document. Every step returns false if the text is malformed.
class PropertiesParser {
public:
    explicit PropertiesParser(std::string_view text) : text_(text) {}

    // parseContent() also stops at a closing brace, so the position check is what rejects a stray
    // "}" at the top level.
    bool parseRoot(Properties* root) { return parseContent(root, 0) && at_ == text_.size(); }

private:
    // The input is untrusted, so the nesting depth needs a limit.
    static constexpr int maxDepth = 32;

    // Parses keys and blocks up to the end of the text or a closing brace, which is not consumed.
    bool parseContent(Properties* block, int depth) {
        for (skipSpace(); at_ < text_.size() && text_[at_] != '}'; skipSpace()) {
            const std::string_view name = readWord();
            skipSpace();
            // An empty name means that the text starts with a mark, such as "= 5". Rejecting it
            // also ensures that each turn of the loop consumes something. A name at the very end
            // has neither a value nor a block.
            if (name.empty() || at_ == text_.size())
                return false;
            if (text_[at_] == '=') {
                ++at_;
                block->entries_.emplace_back(name, readValue());
            } else if (!parseBlock(block, name, depth + 1)) {
                return false;
            }
        }
        return true;
    }

    // Expects `at_` at the id or the opening brace, since parseContent() has skipped the space
    // after the type. The id may be left out: in "pass {" readWord() stops at the brace at once
    // and returns an empty word.
    bool parseBlock(Properties* parent, std::string_view type, int depth) {
        auto block = std::make_unique<Properties>();
        block->type_ = type;
        block->id_ = readWord();
        skipSpace();
        // The depth is tested before parseContent() recurses, which bounds the stack: blocks may
        // nest 32 levels deep, and the 33rd fails. A line without "=", such as "foo" above "bar =
        // 1", ends here too, because "bar" is read as an id and no brace follows.
        if (depth > maxDepth || !accept('{') || !parseContent(block.get(), depth) || !accept('}'))
            return false;
        parent->blocks_.push_back(std::move(block));
        return true;
    }

    bool accept(char c) {
        if (at_ == text_.size() || text_[at_] != c)
            return false;
        ++at_;
        return true;
    }

    bool atComment() const { return text_.substr(at_, 2) == "//"; }

    void skipSpace() {
        // A comment is skipped up to its newline, which the next turn takes as space. On the last
        // line find() returns npos, the largest size_t, and min() turns that into the end of the
        // text.
        while (at_ < text_.size() && (isSpace(text_[at_]) || atComment()))
            at_ = atComment() ? std::min(text_.find('\n', at_), text_.size()) : at_ + 1;
    }

    std::string_view readWord() {
        const size_t start = at_;
        while (at_ < text_.size() && !isSpace(text_[at_]) && !isMark(text_[at_]))
            ++at_;
        return text_.substr(start, at_ - start);
    }

    std::string_view readValue() {
        const size_t start = at_;
        // A value ends with its line, or at a closing brace so that "pass { name = a }" fits on
        // one line. It can therefore contain "=" and "{" but not "}".
        while (at_ < text_.size() && text_[at_] != '\n' && text_[at_] != '}') {
            // Two slashes start a comment only at the start of the value or after a space, so a
            // path such as "a//b.png" stays whole.
            if (atComment() && (at_ == start || isSpace(text_[at_ - 1])))
                break;
            ++at_;
        }
        return trimmed(text_.substr(start, at_ - start));
    }

    std::string_view text_;
    size_t at_ = 0;
};

std::unique_ptr<Properties> Properties::createFromFile(const std::string& path) {
    std::vector<uint8_t> bytes;
    // An unreadable file returns null without a log entry here; only malformed text is logged
    // below.
    if (FileUtils::getInstance()->getContents(path, &bytes) != FileUtils::Status::OK)
        return nullptr;
    auto root = createFromText({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    if (!root)
        log("%s is no properties file", path.c_str());
    return root;
}

std::unique_ptr<Properties> Properties::createFromText(std::string_view text) {
    auto root = std::make_unique<Properties>();
    // On failure the partly filled tree is discarded with `root`.
    return PropertiesParser(text).parseRoot(root.get()) ? std::move(root) : nullptr;
}

// Returns the first entry with this key. Later duplicates can be reached only by going through the
// entries.
const std::string* Properties::find(std::string_view key) const {
    const auto found =
        std::find_if(entries_.begin(), entries_.end(), [&](const auto& entry) { return entry.first == key; });
    return found == entries_.end() ? nullptr : &found->second;
}

std::vector<float> Properties::getNumbers(std::string_view key, size_t count) const {
    const std::string* const value = find(key);
    std::vector<float> numbers = value ? parseNumbers(*value) : std::vector<float>();
    // A missing key, a malformed list and a wrong count all give an empty vector, which is how the
    // getters below recognize failure.
    return numbers.size() == count ? numbers : std::vector<float>();
}

bool Properties::exists(std::string_view key) const {
    return find(key) != nullptr;
}

Properties::Type Properties::getType(std::string_view key) const {
    const std::string* const value = find(key);
    if (!value)
        return Type::None;
    // A list of another length, such as five numbers, counts as a string, just like text that is
    // not numeric.
    switch (parseNumbers(*value).size()) {
        case 1:
            return Type::Number;
        case 2:
            return Type::Vector2;
        case 3:
            return Type::Vector3;
        case 4:
            return Type::Vector4;
        case 16:
            return Type::Matrix;
        default:
            return Type::String;
    }
}

std::string Properties::getString(std::string_view key, const std::string& fallback) const {
    const std::string* const value = find(key);
    return value ? *value : fallback;
}

bool Properties::getBool(std::string_view key, bool fallback) const {
    const std::string value = getString(key);
    // Any text other than exactly "true" or "false" gives the fallback, so "True" does as well.
    return value == "true" || (value != "false" && fallback);
}

float Properties::getFloat(std::string_view key, float fallback) const {
    // Needs exactly one number: "1, 2" gives the fallback, not 1.
    const std::vector<float> n = getNumbers(key, 1);
    return n.empty() ? fallback : n[0];
}

bool Properties::getVec2(std::string_view key, Vec2* out) const {
    const std::vector<float> n = getNumbers(key, 2);
    // `out` is left untouched on failure, here and in the getters below, so a caller can preset a
    // default.
    if (n.empty())
        return false;
    *out = {n[0], n[1]};
    return true;
}

bool Properties::getVec3(std::string_view key, Vec3* out) const {
    const std::vector<float> n = getNumbers(key, 3);
    if (n.empty())
        return false;
    *out = {n[0], n[1], n[2]};
    return true;
}

bool Properties::getVec4(std::string_view key, Vec4* out) const {
    const std::vector<float> n = getNumbers(key, 4);
    if (n.empty())
        return false;
    *out = {n[0], n[1], n[2], n[3]};
    return true;
}

bool Properties::getMat4(std::string_view key, Mat4* out) const {
    const std::vector<float> n = getNumbers(key, 16);
    if (n.empty())
        return false;
    // The numbers are copied without reordering, so the text has to list them in the order in
    // which Mat4 stores its elements.
    std::copy(n.begin(), n.end(), out->m);
    return true;
}

}  // namespace engine
