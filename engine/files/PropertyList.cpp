#include "engine/files/PropertyList.h"

#include <pugixml.hpp>
#include <string_view>

namespace engine {
namespace {

/// Deeper lists are refused: they could only be made to exhaust the stack.
constexpr int kMaximumDepth = 100;

std::string textOf(pugi::xml_node node) {
    std::string text;
    for (const pugi::xml_node piece : node)
        text += piece.value();
    return text;
}

pugi::xml_node nextElement(pugi::xml_node node) {
    while (node && node.type() != pugi::node_element)
        node = node.next_sibling();
    return node;
}

bool readValue(pugi::xml_node node, int depth, Value* value);

bool readMap(pugi::xml_node node, int depth, Value* value) {
    ValueMap& map = value->makeMap();
    for (pugi::xml_node key = nextElement(node.first_child()); key;) {
        const pugi::xml_node entry = nextElement(key.next_sibling());
        if (std::string_view(key.name()) != "key" || !readValue(entry, depth, &map[textOf(key)]))
            return false;
        key = nextElement(entry.next_sibling());
    }
    return true;
}

bool readVector(pugi::xml_node node, int depth, Value* value) {
    ValueVector& vector = value->makeVector();
    for (pugi::xml_node entry = nextElement(node.first_child()); entry;
         entry = nextElement(entry.next_sibling()))
        if (!readValue(entry, depth, &vector.emplace_back()))
            return false;
    return true;
}

bool readValue(pugi::xml_node node, int depth, Value* value) {
    if (depth == kMaximumDepth)
        return false;
    const std::string_view type = node.name();
    if (type == "dict")
        return readMap(node, depth + 1, value);
    if (type == "array")
        return readVector(node, depth + 1, value);
    if (type == "true" || type == "false")
        *value = Value(type == "true");
    else if (type == "integer")
        *value = Value(Value(textOf(node)).asInt());
    else if (type == "real")
        *value = Value(Value(textOf(node)).asFloat());
    else if (type == "string" || type == "date" || type == "data")
        *value = Value(textOf(node));
    else
        return false;
    return true;
}

void writeValue(const Value& value, pugi::xml_node parent) {
    const auto writeText = [&](const char* type) {
        parent.append_child(type).text().set(value.asString().c_str());
    };
    switch (value.getType()) {
        case Value::Type::Map: {
            pugi::xml_node node = parent.append_child("dict");
            for (const auto& [key, entry] : value.asValueMap()) {
                node.append_child("key").text().set(key.c_str());
                writeValue(entry, node);
            }
            break;
        }
        case Value::Type::Vector: {
            pugi::xml_node node = parent.append_child("array");
            for (const Value& entry : value.asValueVector())
                writeValue(entry, node);
            break;
        }
        case Value::Type::Byte:
        case Value::Type::Integer:
            writeText("integer");
            break;
        case Value::Type::Float:
            writeText("real");
            break;
        case Value::Type::Boolean:
            parent.append_child(value.asBool() ? "true" : "false");
            break;
        case Value::Type::String:
        case Value::Type::None:
            writeText("string");
            break;
    }
}

class TextWriter : public pugi::xml_writer {
public:
    void write(const void* data, size_t size) override { text.append(static_cast<const char*>(data), size); }

    std::string text;
};

}  // namespace

Value parsePropertyList(const char* bytes, size_t length) {
    pugi::xml_document document;
    // A text may consist of a single blank.
    if (!document.load_buffer(bytes, length, pugi::parse_default | pugi::parse_ws_pcdata_single))
        return Value();
    Value root;
    const bool read = readValue(nextElement(document.child("plist").first_child()), 0, &root);
    return read ? root : Value();
}

std::string formatPropertyList(const Value& root) {
    pugi::xml_document document;
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = "UTF-8";
    document.append_child(pugi::node_doctype)
        .set_value(
            "plist PUBLIC \"-//Apple//DTD PLIST 1.0//EN\" "
            "\"http://www.apple.com/DTDs/PropertyList-1.0.dtd\"");
    pugi::xml_node list = document.append_child("plist");
    list.append_attribute("version") = "1.0";
    writeValue(root, list);

    TextWriter writer;
    document.save(writer, "\t");
    return writer.text;
}

}  // namespace engine
