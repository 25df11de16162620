#pragma once

/// A place in a baked animation.
class BakePlayhead {
public:
    static constexpr float start = 1;

    /// Moves to the start of an animation with this many frames.
    void restart(int frameCount);
    /// Moves to the start of a cross-fade, which begins before its first frame.
    void restartMix(int frameCount);
    /// Moves to a position in frames. It may lie beyond the last frame, which then stays.
    void moveTo(float position);
    /// Begins the next pass of a loop, as far past the start as the last pass went past a whole frame.
    void loop();
    /// Shows the frame at which a loop would be if every pass had lasted getFrameCount() frames. The position
    /// stays.
    void wrapFrame();
    /// Shows the last frame. The position stays.
    void holdLastFrame();

    /// Returns the position in frames, or -1 if nothing has been played yet.
    float getPosition() const { return position_; }
    /// Returns the number of the frame to draw, from 1, or 0 at the start of a cross-fade.
    int getFrame() const { return frame_; }
    /// Returns how far the picture has moved from the previous frame to getFrame(), from 0 to 1. It is 1 at a
    /// whole position, which shows the frame of that number, as the attach bones do.
    float getFraction() const { return fraction_; }
    int getFrameCount() const { return frameCount_; }

private:
    /// Sets the frame and the fraction for the position, as if the animation had no end.
    void findFrame();

    float position_ = -1;
    int frame_ = 0;
    float fraction_ = 0;
    int frameCount_ = 0;
};
