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

/// One value of a property list, a map or a scene property: nothing, a number, a text, a list or a map.
/// Reading converts and never fails: what cannot be converted reads as 0, false, "" or no entries.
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

    /// True only for a value that holds nothing; an empty text is something.
    bool isNull() const { return getType() == Type::None; }

    /// The low 8 bits of the integer reading.
    uint8_t asByte() const;
    /// Floats are cut towards zero; texts are read as decimal numbers.
    int32_t asInt() const;
    float asFloat() const;
    bool asBool() const;
    std::string asString() const;

    /// The entries, or none for any other type. The reference lives as long as the value is unchanged.
    const ValueVector& asValueVector() const;
    const ValueMap& asValueMap() const;

    /// The entries for changing; a value of another type becomes an empty list or map first.
    ValueVector& makeVector();
    ValueMap& makeMap();

    friend bool operator==(const Value& a, const Value& b);

private:
    // A map cannot hold the still incomplete Value by itself.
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
