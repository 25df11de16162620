#include "engine_ext/oparticle/curves/OptimizedPolynomialCurve.h"

#include <cmath>

namespace OPX {

namespace {

bool isNear(float a, float b) {
    return std::abs(a - b) < 1e-4f;
}

}  // namespace

bool OptimizedPolynomialCurve::BuildOptimizedCurve(const AnimationCurve& curve, float scale) {
    const std::vector<Keyframe>& keys = curve.GetKeys();
    if (keys.size() > 3)
        return false;
    if (keys.size() >= 2 && !(isNear(keys.front().time, 0) && isNear(keys.back().time, 1)))
        return false;
    *this = {};
    if (keys.size() == 1)
        segments_[0] = segments_[1] = {0, 0, 0, keys[0].value * scale};
    if (keys.size() >= 2)
        segments_[0] = segments_[1] = curve.GetSegment(0) * scale;
    if (keys.size() == 3) {
        segments_[1] = curve.GetSegment(1) * scale;
        timeValue_ = keys[1].time;
    }
    return true;
}

}  // namespace OPX
