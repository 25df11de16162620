/*
 * Turns a key curve into a gapless chain of cubics over [0, 1], holding the first and last values
 * where the keys do not reach the ends. Integration replaces each cubic and stores the totals up
 * to its start, so a later read needs only one segment. It must run once, on a newly built curve,
 * before the matching read functions.
 */
#include "engine_ext/oparticle/curves/PolynomialCurve.h"

#include <cassert>

#include "engine_ext/oparticle/curves/IntegralRange.h"

namespace OPX {

using engine::Vec2;

bool PolynomialCurve::IsValidCurve(const AnimationCurve& curve) {
    const std::vector<Keyframe>& keys = curve.GetKeys();
    if (keys.size() < 2)
        return true;
    // The comparisons are exact, as in BuildCurve(), so the count matches what is appended there.
    // Eight keys from 0.1 to 0.9 need 7 + 2 = 9 segments and do not fit; seven need 8 and do.
    const size_t constantSegments = (keys.front().time != 0) + (keys.back().time != 1);
    return keys.size() - 1 + constantSegments <= maxSegments;
}

bool PolynomialCurve::BuildCurve(const AnimationCurve& curve, float scale) {
    *this = {};
    const std::vector<Keyframe>& keys = curve.GetKeys();
    const bool isValid = IsValidCurve(curve);
    // No keys count as valid and give 0, just as a curve that does not fit does, but the result
    // differs.
    if (!isValid || keys.empty()) {
        append({}, 1);
        return isValid;
    }
    if (keys.front().time != 0)
        append({0, 0, 0, keys.front().value * scale}, keys.front().time);
    for (size_t i = 0; i + 1 < keys.size(); i++)
        append(curve.GetSegment(i) * scale, keys[i + 1].time);
    if (keys.size() == 1 || keys.back().time != 1)
        append({0, 0, 0, keys.back().value * scale}, 1);
    return true;
}

void PolynomialCurve::append(const CubicSegment& cubic, float end) {
    assert(segmentCount_ < maxSegments);
    const float start = segmentCount_ ? segments_[segmentCount_ - 1].end : 0;
    segments_[segmentCount_++] = {cubic, start, end};
}

// A time on a border belongs to the earlier segment, and one past the end extends the last
// segment.
const PolynomialCurve::Segment& PolynomialCurve::segmentAt(float t) const {
    size_t i = 0;
    while (i + 1 < segmentCount_ && t > segments_[i].end)
        i++;
    return segments_[i];
}

void PolynomialCurve::Integrate() {
    float integral = 0;
    for (size_t i = 0; i < segmentCount_; i++) {
        Segment& segment = segments_[i];
        const float length = segment.end - segment.start;
        segment.integral = integral;
        segment.cubic = segment.cubic.Integrated();
        integral += length * segment.cubic.Evaluate(length);
    }
}

float PolynomialCurve::EvaluateIntegrated(float t) const {
    const Segment& segment = segmentAt(t);
    const float u = t - segment.start;
    return segment.integral + u * segment.cubic.Evaluate(u);
}

Vec2 PolynomialCurve::FindMinMaxIntegrated() const {
    Vec2 range;
    for (size_t i = 0; i < segmentCount_; i++) {
        const Segment& segment = segments_[i];
        addExtremesOfIntegral(&range, segment.cubic, segment.start, segment.end,
                              [this](float t) { return EvaluateIntegrated(t); });
    }
    return range;
}

void PolynomialCurve::DoubleIntegrate() {
    float integral = 0;
    float doubleIntegral = 0;
    for (size_t i = 0; i < segmentCount_; i++) {
        Segment& segment = segments_[i];
        const float length = segment.end - segment.start;
        segment.integral = integral;
        segment.doubleIntegral = doubleIntegral;
        // The original cubic is kept because the single integral below needs it after the segment
        // has been overwritten.
        const CubicSegment cubic = segment.cubic;
        segment.cubic = cubic.DoubleIntegrated();
        // This must precede the update of `integral`, as it needs the value at the segment's
        // start. For a constant 2 split at 0.5, the second step gives 0.25 + 0.5 * (0.5 * 1 + 1) =
        // 1.
        doubleIntegral += length * (length * segment.cubic.Evaluate(length) + integral);
        integral += length * cubic.Integrated().Evaluate(length);
    }
}

float PolynomialCurve::EvaluateDoubleIntegrated(float t) const {
    const Segment& segment = segmentAt(t);
    const float u = t - segment.start;
    return segment.doubleIntegral + u * (segment.integral + u * segment.cubic.Evaluate(u));
}

// The turning points are zeros of the single integral, whose degree of up to four is beyond the
// cubic solver, hence the samples.
Vec2 PolynomialCurve::FindMinMaxDoubleIntegrated() const {
    return sampleDoubleIntegral([this](float t) { return EvaluateDoubleIntegrated(t); });
}

}  // namespace OPX
