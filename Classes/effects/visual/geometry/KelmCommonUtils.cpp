/*
 * Draws random numbers from the shared std::rand sequence and converts between physics and window
 * coordinates. The window conversions share one origin, the lower right corner of a 1000 by 560
 * point table centred in the window, and turn y round. Hole positions are instead measured from
 * the table's middle and become points on its picture, whatever the window size.
 */
#include "Classes/effects/visual/geometry/KelmCommonUtils.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/app/Director.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdCommonUtils.h"

using engine::Size;

namespace {

constexpr double pointsPerPhysicsUnit = 0.35711743772242;
constexpr Size physicsTable{2800.1992f, 1568.1116f};
/// Half the size of the table's picture.
constexpr Size halfTable{500, 280};

/// Returns a random number from 0 to 1 inclusive.
double randomShare() {
    return std::rand() / static_cast<double>(RAND_MAX);
}

/// Returns the window position of the physics world's origin.
engine::Vec2 physicsOrigin() {
    const Size window = engine::Director::getInstance()->getWinSize();
    return {window.width / 2 + halfTable.width, window.height / 2 - halfTable.height};
}

}  // namespace

int KelmCommonUtils::randInt(int a, int b) {
    // For 1 to 6, a share of 0.5 gives 4. A share of exactly 1 gives 7, which is then cut back to
    // 6.
    const double value = std::floor(a + (b + 1.0 - a) * randomShare());
    return static_cast<int>(std::min<double>(value, std::max(a, b)));
}

float KelmCommonUtils::randFloat(float a, float b) {
    return static_cast<float>(a + (b - a) * randomShare());
}

bool KelmCommonUtils::isTouchInNode(const engine::Touch* touch, const engine::Node* node) {
    return ad::AdCommonUtils::isTouchInNode(touch, node);
}

// In a window 1200 points wide the origin is at 1100, so a physics x of about -1400.1 lands in the
// middle, at 600.
float KelmCommonUtils::getUIPosX(float x) {
    return static_cast<float>(physicsOrigin().x + x * pointsPerPhysicsUnit);
}

float KelmCommonUtils::getUIPosY(float y) {
    return static_cast<float>(physicsOrigin().y - y * pointsPerPhysicsUnit);
}

float KelmCommonUtils::getPhyPosX(float x) {
    return static_cast<float>((x - physicsOrigin().x) / pointsPerPhysicsUnit);
}

float KelmCommonUtils::getPhyPosY(float y) {
    return static_cast<float>((physicsOrigin().y - y) / pointsPerPhysicsUnit);
}

// The position (0, 0) becomes (500, 280), the middle of the picture, and a positive y lies below
// it.
engine::Vec2 KelmCommonUtils::getHoleUIPosInTable(const engine::Vec2& position) {
    return {(2 * position.x / physicsTable.width + 1) * halfTable.width,
            (1 - 2 * position.y / physicsTable.height) * halfTable.height};
}
