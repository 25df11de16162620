#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::map<std::string, Value, std::less<>>;

/// A dynamically typed value from a property list, a tile map or a scene property: null, a number, a boolean,
/// a string, a vector or a map. The accessors convert and never fail: a value that cannot be converted reads
/// as 0, false, "" or an empty container.
class Value {
public:
    enum class Type { None, Byte, Integer, Float, Boolean, String, Vector, Map };

    Value();
    explicit Value(uint8_t value);
    explicit Value(int32_t value);
    explicit Value(float value);
    explicit Value(bool value);
    explicit Value(const char* value);
    explicit Value(std::string_view value);
    explicit Value(const std::string& value);
    explicit Value(ValueVector value);
    explicit Value(ValueMap value);
    Value(const Value& other);
    Value(Value&& other) noexcept;
    ~Value();
    Value& operator=(const Value& other);
    Value& operator=(Value&& other) noexcept;

    Type getType() const;

    /// Returns true only for Type::None; an empty string is not null.
    bool isNull() const { return getType() == Type::None; }

    /// Returns the low 8 bits of asInt().
    uint8_t asByte() const;
    /// Returns the value as an integer. Floats are truncated towards zero, and strings are parsed as
    /// decimal numbers.
    int32_t asInt() const;
    float asFloat() const;
    bool asBool() const;
    std::string asString() const;

    /// Return the entries, or an empty container if the value has another type. The reference is valid until
    /// the value is changed or destroyed.
    const ValueVector& asValueVector() const;
    const ValueMap& asValueMap() const;

    /// Return the entries for modification. A value of another type first becomes an empty vector or map.
    ValueVector& makeVector();
    ValueMap& makeMap();

    friend bool operator==(const Value& a, const Value& b);

private:
    // Keeps the map behind a pointer, because std::map does not support the still incomplete type Value.
    class MapHolder {
    public:
        explicit MapHolder(ValueMap entries);
        MapHolder(const MapHolder& other);
        MapHolder(MapHolder&& other) noexcept;
        ~MapHolder();
        MapHolder& operator=(MapHolder&& other) noexcept;
        friend bool operator==(const MapHolder& a, const MapHolder& b) { return equal(a, b); }

        std::unique_ptr<ValueMap> entries;

    private:
        static bool equal(const MapHolder& a, const MapHolder& b);
    };

    std::variant<std::monostate, uint8_t, int32_t, float, bool, std::string, ValueVector, MapHolder> data_;
};

}  // namespace engine
