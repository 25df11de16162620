#pragma once

#include <cstdint>

namespace engine {

struct Color3B {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    friend constexpr bool operator==(Color3B, Color3B) = default;

    static const Color3B white;
    static const Color3B black;
};

struct Color4B {
    uint8_t r = 255;
    uint8_t g = 255;
    uint8_t b = 255;
    uint8_t a = 255;
    friend constexpr bool operator==(Color4B, Color4B) = default;
};

struct Color4F {
    float r = 1;
    float g = 1;
    float b = 1;
    float a = 1;
    friend constexpr bool operator==(const Color4F&, const Color4F&) = default;
};

inline constexpr Color3B Color3B::white{255, 255, 255};
inline constexpr Color3B Color3B::black{0, 0, 0};

constexpr Color4F toColor4F(Color4B c) {
    return {c.r / 255.0f, c.g / 255.0f, c.b / 255.0f, c.a / 255.0f};
}
constexpr Color4B toColor4B(Color3B c, uint8_t a = 255) {
    return {c.r, c.g, c.b, a};
}
/// Clamps `value` to a colour channel of 0 to 255. NaN gives 0.
constexpr uint8_t toByte(float value) {
    return value > 0 ? static_cast<uint8_t>(value < 255 ? value : 255) : 0;
}
/// Returns a node's vertex colour. If the texture has premultiplied alpha, the colour is multiplied
/// by the opacity.
constexpr Color4B vertexColor(Color3B c, uint8_t opacity, bool premultiplied) {
    const int factor = premultiplied ? opacity : 255;
    return {uint8_t(c.r * factor / 255), uint8_t(c.g * factor / 255), uint8_t(c.b * factor / 255), opacity};
}

/// Source and destination factors as GL constants, which is how files store them.
struct BlendFunc {
    uint32_t src = 1;
    uint32_t dst = 0x303;
    friend constexpr bool operator==(BlendFunc, BlendFunc) = default;

    static const BlendFunc premultiplied;
    static const BlendFunc nonPremultiplied;
    static const BlendFunc additive;
    /// No blending: the source overwrites the destination, including alpha.
    static const BlendFunc disabled;
};

inline constexpr BlendFunc BlendFunc::premultiplied{1, 0x303};
inline constexpr BlendFunc BlendFunc::nonPremultiplied{0x302, 0x303};
inline constexpr BlendFunc BlendFunc::additive{0x302, 1};
inline constexpr BlendFunc BlendFunc::disabled{1, 0};

}  // namespace engine
