/*
 * Computes keyframe lists for one property at a time. The pops, the pulse and the fades build on
 * change(), which uses hold() and operator+ for a late start.
 */
#include "content/scenes/Motions.h"

#include "content/scenes/Nodes.h"

namespace content {

Keyframes operator+(Keyframes first, const Keyframes& second) {
    // If `first` ends at 0.5 s and `second` has keyframes at 0, 0.5 and 1 s, the one at 0 is
    // dropped and the others stay, as equal times pass.
    for (const SceneKeyframe& keyframe : second) {
        // This skips the keyframe at time 0 that makes `second` wait for its start.
        if (first.empty() || keyframe.time >= first.back().time)
            first.push_back(keyframe);
    }
    return first;
}

Keyframes hold(const SceneValue& value) {
    return {{0, value}};
}

Keyframes change(float start, float duration, const SceneValue& from, const SceneValue& to,
                 SceneEasing easing) {
    const Keyframes moving = {{start, from, easing}, {start + duration, to}};
    return start > 0 ? hold(from) + moving : moving;
}

Keyframes swing(float duration, int times, const SceneValue& oneEnd, const SceneValue& otherEnd) {
    Keyframes keyframes;
    // `times` divides the duration, so it must be at least 1. With 1.4 s and one swing, keyframes
    // fall at 0, 0.7 and 1.4 s, and the last repeats the first value.
    for (int i = 0; i <= 2 * times; i++) {
        const float time = duration * static_cast<float>(i) / static_cast<float>(2 * times);
        keyframes.push_back({time, i % 2 ? otherEnd : oneEnd, EasingType::SineInOut});
    }
    return keyframes;
}

Keyframes popIn(float start, float duration, float scale) {
    return change(start, duration, scaled(0), scaled(scale), EasingType::BackOut);
}

Keyframes popOut(float start, float duration, float scale) {
    return change(start, duration, scaled(scale), scaled(0), EasingType::BackIn);
}

Keyframes pulse(float start, float duration, float peak, float scale) {
    Keyframes keyframes = change(start, duration / 2, scaled(scale), scaled(peak), EasingType::SineOut);
    // change() gives an easing only to its starting keyframe, so the way back from the peak needs
    // its own.
    keyframes.back().easing = EasingType::SineIn;
    keyframes.push_back({start + duration, scaled(scale)});
    return keyframes;
}

Keyframes fadeIn(float start, float duration, int opacity) {
    return change(start, duration, byte(0), byte(opacity));
}

Keyframes fadeOut(float start, float duration, int opacity) {
    return change(start, duration, byte(opacity), byte(0));
}

}  // namespace content
