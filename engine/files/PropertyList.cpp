/*
 * Turns XML property lists into Value trees and back, and reads single entries and number strings
 * out of such trees. Parsing first builds a pugixml document, then readValue() walks it, recursing
 * through readMap() and readVector() and filling each Value in place through a pointer. The first
 * wrong element travels back up through every level as the return value, and parsePropertyList()
 * turns its offset into a line number. Writing recurses in the same way through appendValue(),
 * adding to one string.
 */
#include "engine/files/PropertyList.h"

#include <fast_float/fast_float.h>

#include <algorithm>
#include <cmath>
#include <pugixml.hpp>
#include <string_view>

#include "engine/base/Strings.h"

namespace engine {
namespace {

// Deeper nesting is rejected, because its only use would be to overflow the stack.
constexpr int maximumDepth = 100;

// Text can be split over several children: "a<![CDATA[b]]>" has two, which give "ab". A child
// element has no value of its own and adds nothing.
std::string textOf(pugi::xml_node node) {
    std::string text;
    for (const pugi::xml_node piece : node)
        text += piece.value();
    return text;
}

// Returns `node` itself if it is an element already, so callers pass the first candidate, not its
// predecessor. Skipping text here lets indentation stand between the elements.
pugi::xml_node nextElement(pugi::xml_node node) {
    while (node && node.type() != pugi::node_element)
        node = node.next_sibling();
    return node;
}

// The functions that read return the first element that is wrong, or a null node if all is well.

pugi::xml_node readValue(pugi::xml_node node, int depth, Value* value);

pugi::xml_node readMap(pugi::xml_node node, int depth, Value* value) {
    ValueMap& map = value->makeMap();
    for (pugi::xml_node key = nextElement(node.first_child()); key;) {
        // Keys and values are siblings that alternate, so the loop moves on by two elements. A
        // last key without a value is itself reported as the wrong element.
        const pugi::xml_node entry = nextElement(key.next_sibling());
        if (std::string_view(key.name()) != "key" || !entry)
            return key;
        if (const pugi::xml_node wrong = readValue(entry, depth, &map[textOf(key)]))
            return wrong;
        key = nextElement(entry.next_sibling());
    }
    return {};
}

pugi::xml_node readVector(pugi::xml_node node, int depth, Value* value) {
    ValueVector& vector = value->makeVector();
    // The pointer to the new element is used only until readValue() returns, because the next
    // emplace_back() may move the elements.
    for (pugi::xml_node entry = nextElement(node.first_child()); entry;
         entry = nextElement(entry.next_sibling()))
        if (const pugi::xml_node wrong = readValue(entry, depth, &vector.emplace_back()))
            return wrong;
    return {};
}

// The root has depth 0, so values at depths 0 to 99 are accepted. A number inside 100 nested
// arrays would have depth 100 and is refused, as is any other element there.
pugi::xml_node readValue(pugi::xml_node node, int depth, Value* value) {
    if (depth == maximumDepth)
        return node;
    const std::string_view type = node.name();
    if (type == "dict")
        return readMap(node, depth + 1, value);
    if (type == "array")
        return readVector(node, depth + 1, value);
    // Numbers go through a string Value and use its conversion. Their text isn't checked here, so
    // only an unknown element name counts as wrong.
    if (type == "true" || type == "false")
        *value = Value(type == "true");
    else if (type == "integer")
        *value = Value(Value(textOf(node)).asInt());
    else if (type == "real")
        *value = Value(Value(textOf(node)).asFloat());
    else if (type == "string" || type == "date" || type == "data")
        *value = Value(textOf(node));
    else
        return node;
    return {};
}

// Describes a mistake at an offset in the text.
std::string describeFault(std::string_view text, ptrdiff_t offset, const std::string& what) {
    const std::string_view before = text.substr(0, static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)));
    return format("line %d: %s", static_cast<int>(std::count(before.begin(), before.end(), '\n')) + 1,
                  what.c_str());
}

// Escapes by character code, so "a<b" becomes "a&#60;b", which the parser turns back into the same
// text.
void appendText(std::string_view text, std::string* out) {
    for (const char character : text) {
        // A carriage return is escaped too, because XML parsers turn a literal one into a line feed.
        if (character == '&' || character == '<' || character == '>' || character == '\r')
            *out += format("&#%d;", character);
        else
            *out += character;
    }
}

void appendElement(const char* type, std::string_view text, std::string* out) {
    *out += format("<%s>", type);
    appendText(text, out);
    *out += format("</%s>\n", type);
}

void appendValue(const Value& value, std::string* out) {
    switch (value.getType()) {
        case Value::Type::Map:
            *out += "<dict>\n";
            // Each key must be followed directly by its value, as readMap() takes them in pairs.
            for (const auto& [key, entry] : value.asValueMap()) {
                appendElement("key", key, out);
                appendValue(entry, out);
            }
            *out += "</dict>\n";
            break;
        case Value::Type::Vector:
            *out += "<array>\n";
            for (const Value& entry : value.asValueVector())
                appendValue(entry, out);
            *out += "</array>\n";
            break;
        // The format has one integer element, so a Byte comes back from parsing as whatever
        // readValue() makes of an integer.
        case Value::Type::Byte:
        case Value::Type::Integer:
            appendElement("integer", value.asString(), out);
            break;
        case Value::Type::Float:
            appendElement("real", value.asString(), out);
            break;
        case Value::Type::Boolean:
            *out += value.asBool() ? "<true/>\n" : "<false/>\n";
            break;
        case Value::Type::String:
        case Value::Type::None:
            appendElement("string", value.asString(), out);
            break;
    }
}

}  // namespace

Value parsePropertyList(const char* bytes, size_t length, std::string* fault) {
    const auto refuse = [fault](const std::string& reason) {
        if (fault)
            *fault = reason;
        return Value();
    };
    // Checked before parsing, so that an oversized input never gets a document built for it.
    if (length > longestPropertyList)
        return refuse("it is too long");
    const std::string_view text(bytes, length);
    pugi::xml_document document;
    // Keep strings that consist only of white space.
    const pugi::xml_parse_result parsed =
        document.load_buffer(bytes, length, pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!parsed)
        return refuse(describeFault(text, parsed.offset, parsed.description()));
    // pugixml lets calls on a null node return null again, so a missing <plist> and an empty one
    // both end in the check below.
    const pugi::xml_node content = nextElement(document.child("plist").first_child());
    if (!content)
        return refuse("it has no <plist> with a value");
    // Filled step by step, and dropped with whatever was read so far if a later element is wrong.
    Value root;
    if (const pugi::xml_node wrong = readValue(content, 0, &root))
        return refuse(describeFault(text, wrong.offset_debug(), format("<%s> is wrong here", wrong.name())));
    return root;
}

const Value& entryOf(const ValueMap& dictionary, std::string_view key) {
    // Never deleted, so the reference returned for a missing key stays valid even while the
    // program exits. A reference to a found value lasts only as long as its entry in `dictionary`.
    static const auto* const none = new Value();
    const auto found = dictionary.find(key);
    return found == dictionary.end() ? *none : found->second;
}

void readNumbers(const Value& value, float* numbers, size_t count) {
    const std::string text = value.asString();
    const char* at = text.data();
    const char* const end = at + text.size();
    // Writes all `count` numbers even if the text runs out, which numbersOf() needs because its
    // array starts uninitialised. With a count of 3, "{5,7}" gives 5, 7 and 0.
    for (float* number = numbers; number != numbers + count; ++number) {
        // Skips braces, commas and spaces up to a character that can begin a number. In "{5,7}"
        // the search starts at "{" and finds 5, then starts at the comma and finds 7.
        at = std::find_if(at, end, [](char c) { return c == '-' || c == '.' || (c >= '0' && c <= '9'); });
        const auto [next, error] = fast_float::from_chars(at, end, *number);
        // The second test is needed because "-inf" passes the search by its minus sign and parses
        // without an error.
        if (error != std::errc() || !std::isfinite(*number))
            *number = 0;
        at = next;
    }
}

std::string formatPropertyList(const Value& root) {
    std::string text =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n"
        "<!DOCTYPE plist PUBLIC \"-//Apple//DTD PLIST 1.0//EN\" "
        "\"http://www.apple.com/DTDs/PropertyList-1.0.dtd\">\n"
        "<plist version=\"1.0\">\n";
    appendValue(root, &text);
    return text + "</plist>\n";
}

}  // namespace engine
