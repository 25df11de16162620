/*
 * Computes a swirling flow as the curl of a noise field. ComputeCurlWithoutObstacles() takes
 * gradients from Noise() at three places, Noise() averages octaves of EvaluateNoise(), and that
 * blends the eight lattice corners around a point. Exact derivatives are carried along with the
 * values, so the curl needs no sampling of neighbouring points. The only state that changes is the
 * current settings.
 */
#include "Classes/effects/particles/CurlNoise.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>

using engine::Vec3;

namespace CurlNoise {

namespace {

// All callers share these, so one that needs its own must set them before it asks for the flow, as
// NoiseModule does on each call.
CurlSettings currentSettings;

// The reference permutation of improved gradient noise.
constexpr std::array<uint8_t, 256> permutation = {
    151, 160, 137, 91,  90,  15,  131, 13,  201, 95,  96,  53,  194, 233, 7,   225, 140, 36,  103, 30,
    69,  142, 8,   99,  37,  240, 21,  10,  23,  190, 6,   148, 247, 120, 234, 75,  0,   26,  197, 62,
    94,  252, 219, 203, 117, 35,  11,  32,  57,  177, 33,  88,  237, 149, 56,  87,  174, 20,  125, 136,
    171, 168, 68,  175, 74,  165, 71,  134, 139, 48,  27,  166, 77,  146, 158, 231, 83,  111, 229, 122,
    60,  211, 133, 230, 220, 105, 92,  41,  55,  46,  245, 40,  244, 102, 143, 54,  65,  25,  63,  161,
    1,   216, 80,  73,  209, 76,  132, 187, 208, 89,  18,  169, 200, 196, 135, 130, 116, 188, 159, 86,
    164, 100, 109, 198, 173, 186, 3,   64,  52,  217, 226, 250, 124, 123, 5,   202, 38,  147, 118, 126,
    255, 82,  85,  212, 207, 206, 59,  227, 47,  16,  58,  17,  182, 189, 28,  42,  223, 183, 170, 213,
    119, 248, 152, 2,   44,  154, 163, 70,  221, 153, 101, 155, 167, 43,  172, 9,   129, 22,  39,  253,
    19,  98,  108, 110, 79,  113, 224, 232, 178, 185, 112, 104, 218, 246, 97,  228, 251, 34,  242, 193,
    238, 210, 144, 12,  191, 179, 162, 241, 81,  51,  145, 235, 249, 14,  239, 107, 49,  192, 214, 31,
    181, 199, 106, 157, 184, 84,  204, 176, 115, 121, 50,  45,  127, 4,   150, 254, 138, 236, 205, 93,
    222, 114, 67,  29,  24,  72,  243, 141, 128, 195, 78,  66,  215, 61,  156, 180};

// The first twelve point to the edges of a cube. Four are repeated to make sixteen, which divides
// 256 evenly, so every entry is hit by equally many hash values.
constexpr Vec3 directions[] = {{1, 1, 0},  {-1, 1, 0},  {1, -1, 0}, {-1, -1, 0}, {1, 0, 1},  {-1, 0, 1},
                               {1, 0, -1}, {-1, 0, -1}, {0, 1, 1},  {0, -1, 1},  {0, 1, -1}, {0, -1, -1},
                               {1, 1, 0},  {-1, 1, 0},  {0, -1, 1}, {0, -1, -1}};

Vec3 directionAt(unsigned x, unsigned y, unsigned z) {
    // The lattice repeats every 256 steps. Negative indices arrive wrapped, and as 256 divides the
    // range of unsigned, -1 becomes 255 and the pattern has no seam at zero.
    const auto hash = [](unsigned value) { return permutation[value % permutation.size()]; };
    return directions[hash(hash(hash(x) + y) + z) % std::size(directions)];
}

// How one of the two lattice planes around a coordinate contributes to the noise there.
struct Plane {
    unsigned index;
    // The signed distance from the plane to the coordinate.
    float distance;
    float weight;
    // The derivative of the weight.
    float slope;
};

std::array<Plane, 2> planesAround(float coordinate) {
    // Far out, where a float has no fraction left, the noise is that of the origin. So it is for NaN.
    constexpr float farthest = 1 << 24;
    // This also keeps the cast to int below within range, as it would be undefined for NaN or a
    // huge value.
    const float place = std::abs(coordinate) < farthest ? coordinate : 0;
    const float whole = std::floor(place);
    // Rounding down, not towards zero, keeps t from 0 to 1: -0.25 lies 0.75 past plane -1. The
    // step through int is needed because casting a negative float straight to unsigned is
    // undefined.
    const auto index = static_cast<unsigned>(static_cast<int>(whole));
    const float t = place - whole;
    // The fade runs from 0 to 1 and is flat at both ends, so neighbouring cells join smoothly. At
    // 2.25, t is 0.25 and planes 2 and 3 weigh about 0.9 and 0.1. The slope must remain its exact
    // derivative.
    const float fade = t * t * t * (t * (t * 6 - 15) + 10);
    const float slope = 30 * t * t * (t - 1) * (t - 1);
    return {{{index, t, 1 - fade, -slope}, {index + 1, t - 1, fade, slope}}};
}

}  // namespace

PerlinNoise3::Sample PerlinNoise3::EvaluateNoise(Vec3 position, float frequency) {
    const auto xs = planesAround(position.x * frequency);
    const auto ys = planesAround(position.y * frequency);
    const auto zs = planesAround(position.z * frequency);
    Sample sum;
    // Each bit of the corner picks a plane on one axis: 5 is binary 101, so it takes the upper x,
    // the lower y and the upper z.
    for (unsigned corner = 0; corner < 8; corner++) {
        const Plane& x = xs[corner & 1];
        const Plane& y = ys[corner >> 1 & 1];
        const Plane& z = zs[corner >> 2];
        const Vec3 direction = directionAt(x.index, y.index, z.index);
        const float value = direction.dot({x.distance, y.distance, z.distance});
        const float weight = x.weight * y.weight * z.weight;
        const Vec3 slope(x.slope * y.weight * z.weight, x.weight * y.slope * z.weight,
                         x.weight * y.weight * z.slope);
        sum.value += value * weight;
        // This is the product rule: the derivative of a corner's value is its direction, and that
        // of its weight is the slope.
        sum.gradient = sum.gradient + direction * weight + slope * value;
    }
    // The noise was taken at the position times the frequency, so the chain rule brings in the
    // frequency once more.
    return {sum.value, sum.gradient * frequency};
}

PerlinNoise3::Sample PerlinNoise3::Noise(Vec3 position, float frequency, int octaves, float lacunarity,
                                         float persistence) {
    Sample sum;
    float weight = 1;
    float totalWeight = 0;
    // At least one octave is summed, so a count of zero does not leave a total weight of zero to
    // divide by.
    for (int i = 0; i < std::clamp(octaves, 1, maxOctaves); i++) {
        const Sample octave = EvaluateNoise(position, frequency);
        sum.value += octave.value * weight;
        sum.gradient = sum.gradient + octave.gradient * weight;
        totalWeight += weight;
        frequency *= lacunarity;
        weight *= persistence;
    }
    return {sum.value / totalWeight, sum.gradient * (1 / totalWeight)};
}

void SetCurlSettings(const CurlSettings& settings) {
    currentSettings = settings;
}

Vec3 ComputeCurlWithoutObstacles(Vec3 position) {
    const auto gradientAt = [](Vec3 place) {
        const CurlSettings& s = currentSettings;
        return PerlinNoise3::Noise(place, s.frequency, s.octaves, s.lacunarity, s.persistence).gradient;
    };
    // Three distant places of the same noise serve as the three components of a vector potential.
    const Vec3 ofX = gradientAt(position);
    // The offsets make the three gradients differ. Taken at one place, they would give a flow
    // whose components always add up to zero, which confines it to a plane.
    const Vec3 ofY = gradientAt(position + Vec3(31.341f, -43.23f, 12.34f));
    const Vec3 ofZ = gradientAt(position + Vec3(-231.341f, 124.23f, -54.34f));
    // The order and signs are those of a curl. They make the mixed second derivatives cancel,
    // which is what keeps the flow free of sources.
    return {ofZ.y - ofY.z, ofX.z - ofZ.x, ofY.x - ofX.y};
}

}  // namespace CurlNoise
