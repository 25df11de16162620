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
/// A block has a type and an optional id, then keys and blocks in any order. A value runs to the end of its
/// line or to the closing brace; numbers of a list are parted by commas. "//" starts a comment where a word
/// could start.
class Properties {
public:
    enum class Type { None, String, Number, Vector2, Vector3, Vector4, Matrix };

    /// The unnamed root that holds the file's blocks; null when the file is missing or malformed.
    static std::unique_ptr<Properties> createFromFile(const std::string& path);
    static std::unique_ptr<Properties> createFromText(std::string_view text);

    const std::string& getNamespace() const { return type_; }
    const std::string& getId() const { return id_; }
    /// Keys and values as written, in file order.
    const std::vector<std::pair<std::string, std::string>>& getEntries() const { return entries_; }
    const std::vector<std::unique_ptr<Properties>>& getBlocks() const { return blocks_; }

    bool exists(std::string_view key) const;
    /// What the value looks like. "true" and "false" are texts here.
    Type getType(std::string_view key) const;
    /// The value, or the given default when the key is absent or of another type.
    std::string getString(std::string_view key, const std::string& fallback = {}) const;
    bool getBool(std::string_view key, bool fallback = false) const;
    float getFloat(std::string_view key, float fallback = 0) const;
    bool getVec2(std::string_view key, Vec2* out) const;
    bool getVec3(std::string_view key, Vec3* out) const;
    bool getVec4(std::string_view key, Vec4* out) const;
    bool getMat4(std::string_view key, Mat4* out) const;

private:
    friend class PropertiesParser;

    /// The value of the first such key, or null.
    const std::string* find(std::string_view key) const;
    /// The numbers of the value when there are exactly `count`, else none.
    std::vector<float> getNumbers(std::string_view key, size_t count) const;

    std::string type_;
    std::string id_;
    std::vector<std::pair<std::string, std::string>> entries_;
    std::vector<std::unique_ptr<Properties>> blocks_;
};

}  // namespace engine
