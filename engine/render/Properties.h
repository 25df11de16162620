#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math/Mat4.h"

namespace engine {

/// Nested blocks of text settings:
///
///     material glow {
///         technique {
///             pass {
///                 uniforms {
///                     u_speed = 0.5
///                     u_tint = 1, 0.8, 0.2, 1  // warm
///                 }
///             }
///         }
///     }
///
/// A block has a type and an optional id, followed by keys and blocks in any order. A value extends to the
/// end of its line or to the closing brace; the numbers of a list are separated by commas. "//" starts a
/// comment, except in the middle of a word.
class Properties {
public:
    enum class Type { None, String, Number, Vector2, Vector3, Vector4, Matrix };

    /// Returns the unnamed root block that contains the file's blocks, or null if the file is
    /// missing or malformed.
    static std::unique_ptr<Properties> createFromFile(const std::string& path);
    static std::unique_ptr<Properties> createFromText(std::string_view text);

    const std::string& getNamespace() const { return type_; }
    const std::string& getId() const { return id_; }
    /// Returns the keys and their unparsed values, in file order.
    const std::vector<std::pair<std::string, std::string>>& getEntries() const { return entries_; }
    const std::vector<std::unique_ptr<Properties>>& getBlocks() const { return blocks_; }

    bool exists(std::string_view key) const;
    /// Returns the type inferred from the value, or None if the key is absent. "true" and
    /// "false" are strings.
    Type getType(std::string_view key) const;
    /// Returns the value as written, or `fallback` if the key is absent.
    std::string getString(std::string_view key, const std::string& fallback = {}) const;
    /// Returns the value, or `fallback` if the key is absent or has another type. So does getFloat().
    bool getBool(std::string_view key, bool fallback = false) const;
    float getFloat(std::string_view key, float fallback = 0) const;
    /// Stores the value in `out`. These four return false and leave `out` unchanged if the key is absent or
    /// has another type.
    bool getVec2(std::string_view key, Vec2* out) const;
    bool getVec3(std::string_view key, Vec3* out) const;
    bool getVec4(std::string_view key, Vec4* out) const;
    bool getMat4(std::string_view key, Mat4* out) const;

private:
    friend class PropertiesParser;

    /// Returns the value of the first entry with this key, or null.
    const std::string* find(std::string_view key) const;
    /// Returns the value's numbers if there are exactly `count`, otherwise an empty vector.
    std::vector<float> getNumbers(std::string_view key, size_t count) const;

    std::string type_;
    std::string id_;
    std::vector<std::pair<std::string, std::string>> entries_;
    std::vector<std::unique_ptr<Properties>> blocks_;
};

}  // namespace engine
