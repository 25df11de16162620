/*
 * Stores a dynamically typed value in a variant and converts it on reading. Numeric reads build on
 * each other: asByte() goes through asInt(), and asBool() through asFloat(), which itself falls
 * back on asInt() for types other than floats and strings. Maps sit behind a pointer that is null
 * after a move, so the code that reads a map has to allow for that.
 */
#include "engine/base/Value.h"

#include <fast_float/fast_float.h>

#include <charconv>
#include <cmath>

#include "engine/math/WholeNumber.h"

namespace engine {
namespace {

// Parses the decimal number at the start of `text`. Returns 0 if there is none.
template <typename Number>
Number parseNumber(std::string_view text) {
    // fast_float skips neither blanks nor a leading "+", so both are removed here. Parsing stops
    // at the first character that does not fit: " +12px" gives 12.
    const size_t start = text.find_first_not_of(" \t\r\n");
    if (start == std::string_view::npos)
        return 0;
    text.remove_prefix(start);
    if (text.front() == '+')
        text.remove_prefix(1);
    Number number = 0;
    fast_float::from_chars(text.data(), text.data() + text.size(), number);
    // Turns "inf", "nan" and numbers too large for the type into 0.
    return std::isfinite(number) ? number : 0;
}

template <typename Number>
std::string toText(Number number) {
    // Enough for the longest int32_t, which has 11 characters, and for the shortest exact form of
    // a float.
    char text[32];
    const auto result = std::to_chars(text, text + sizeof text, number);
    return std::string(text, result.ptr);
}

}  // namespace

// The members are defined here, where Value is complete, because they create, copy or destroy a
// ValueMap.
Value::MapHolder::MapHolder(ValueMap entries) : entries(std::make_unique<ValueMap>(std::move(entries))) {}
Value::MapHolder::MapHolder(const MapHolder& other)
    : entries(other.entries ? std::make_unique<ValueMap>(*other.entries) : nullptr) {}
Value::MapHolder::MapHolder(MapHolder&& other) noexcept = default;
Value::MapHolder::~MapHolder() = default;
Value::MapHolder& Value::MapHolder::operator=(MapHolder&& other) noexcept = default;
bool Value::MapHolder::equal(const MapHolder& a, const MapHolder& b) {
    // If either pointer is null, the holders are equal only if both are.
    return a.entries && b.entries ? *a.entries == *b.entries : a.entries == b.entries;
}

Value::Value() = default;
Value::Value(uint8_t value) : data_(value) {}
Value::Value(int32_t value) : data_(value) {}
Value::Value(float value) : data_(value) {}
Value::Value(bool value) : data_(value) {}
// A null pointer becomes an empty string, so isNull() is false for the result.
Value::Value(const char* value) : data_(std::string(value ? value : "")) {}
Value::Value(std::string_view value) : data_(std::string(value)) {}
Value::Value(const std::string& value) : data_(value) {}
Value::Value(ValueVector value) : data_(std::move(value)) {}
Value::Value(ValueMap value) : data_(MapHolder(std::move(value))) {}
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value::~Value() = default;

Value& Value::operator=(const Value& other) {
    // MapHolder has no copy assignment, so the variant has none either. Copying first and then
    // moving also keeps `other` intact while it is read, even if it is an element of this value.
    return *this = Value(other);
}

Value& Value::operator=(Value&& other) noexcept {
    // `other` may be an element of this value, in which case the assignment would destroy it.
    Value taken(std::move(other));
    data_ = std::move(taken.data_);
    return *this;
}

Value::Type Value::getType() const {
    // Type must list its constants in the order of the variant's alternatives: int32_t has index
    // 2, as does Type::Integer.
    return static_cast<Type>(data_.index());
}

uint8_t Value::asByte() const {
    // The conversion wraps modulo 256: 300 gives 44 and -1 gives 255.
    return static_cast<uint8_t>(asInt());
}

int32_t Value::asInt() const {
    switch (getType()) {
        case Type::Byte:
            return std::get<uint8_t>(data_);
        case Type::Integer:
            return std::get<int32_t>(data_);
        case Type::Float:
            return toInt(std::get<float>(data_));
        case Type::Boolean:
            return std::get<bool>(data_);
        case Type::String:
            // Parses as double because a float cannot hold every int32_t: "16777217" would become
            // 16777216.
            return toInt(parseNumber<double>(std::get<std::string>(data_)));
        default:
            return 0;
    }
}

float Value::asFloat() const {
    switch (getType()) {
        case Type::Float:
            return std::get<float>(data_);
        case Type::String:
            return parseNumber<float>(std::get<std::string>(data_));
        default:
            return static_cast<float>(asInt());
    }
}

bool Value::asBool() const {
    if (getType() == Type::String && std::get<std::string>(data_) == "true")
        return true;
    // Goes through asFloat() rather than asInt(), so that 0.5 is true and not truncated to 0. Of
    // the strings that are not numbers, only the exact "true" counts; "True" and "yes" read as
    // false.
    return asFloat() != 0;
}

std::string Value::asString() const {
    switch (getType()) {
        case Type::Byte:
        case Type::Integer:
            return toText(asInt());
        case Type::Float:
            return toText(std::get<float>(data_));
        case Type::Boolean:
            return std::get<bool>(data_) ? "true" : "false";
        case Type::String:
            return std::get<std::string>(data_);
        default:
            return {};
    }
}

const ValueVector& Value::asValueVector() const {
    // Shared by all calls that find no vector, so that a reference can be returned without
    // creating anything in the value.
    static const ValueVector none;
    const ValueVector* entries = std::get_if<ValueVector>(&data_);
    return entries ? *entries : none;
}

const ValueMap& Value::asValueMap() const {
    static const ValueMap none;
    const MapHolder* holder = std::get_if<MapHolder>(&data_);
    return holder && holder->entries ? *holder->entries : none;
}

ValueVector& Value::makeVector() {
    if (getType() != Type::Vector)
        data_ = ValueVector();
    return std::get<ValueVector>(data_);
}

ValueMap& Value::makeMap() {
    MapHolder* holder = std::get_if<MapHolder>(&data_);
    // A map that was moved from still has Type::Map but no entries, so it gets a new empty map
    // too.
    if (!holder || !holder->entries)
        holder = &data_.emplace<MapHolder>(ValueMap());
    return *holder->entries;
}

bool operator==(const Value& a, const Value& b) {
    // The types must match as well: Integer 1 and Float 1 are not equal.
    return a.data_ == b.data_;
}

}  // namespace engine
