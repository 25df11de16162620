/*
 * Declares the actions that change a node's opacity or colour over time; fading in and fading out
 * are fades whose end opacity is fixed at 255 or 0.
 */
#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/math/Color.h"

namespace engine {

class FadeTo : public ActionInterval {
public:
    static FadeTo* create(float duration, uint8_t opacity);
    bool init(float duration, uint8_t opacity);
    // The copy takes the duration and the end value but not start_, which it reads from its own
    // node when started. Cloning a FadeIn or FadeOut gives a plain FadeTo with the same end.
    FadeTo* clone() const override { return create(duration_, end_); }

    void startWithTarget(Node* target) override;
    void update(float progress) override;

protected:
    /// Returns the interpolated opacity, clamped to the range 0 to 255.
    uint8_t opacityAt(float progress) const;

    uint8_t start_ = 0;
    uint8_t end_ = 0;
};

class FadeIn : public FadeTo {
public:
    static FadeIn* create(float duration);
};

class FadeOut : public FadeTo {
public:
    static FadeOut* create(float duration);
};

class TintTo : public ActionInterval {
public:
    static TintTo* create(float duration, Color3B color);
    static TintTo* create(float duration, uint8_t r, uint8_t g, uint8_t b) {
        return create(duration, Color3B{r, g, b});
    }
    bool init(float duration, Color3B color);
    TintTo* clone() const override { return create(duration_, end_); }

    void startWithTarget(Node* target) override;
    void update(float progress) override;

protected:
    Color3B colorAt(float progress) const;

    // Overwritten on every start, so a repeated tint begins from the node's colour at that moment.
    Color3B start_;
    Color3B end_;
};

}  // namespace engine
