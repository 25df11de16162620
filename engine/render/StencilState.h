#pragma once

namespace engine {

/// Clips drawing to a shape with the stencil buffer. Custom commands run its three steps in this order: call
/// onBeforeVisit(), draw the shape, call onAfterDrawStencil(), draw the content, call onAfterVisit(). Clips
/// can be nested 8 deep, one for each bit of the stencil buffer.
class StencilState {
public:
    /// Prepares the stencil buffer for writing the shape.
    void onBeforeVisit();
    /// Switches from writing the shape to testing against it.
    void onAfterDrawStencil();
    /// Restores the enclosing clip, or turns the stencil test off if there is none.
    void onAfterVisit();

    /// Sets whether the content is drawn outside the shape instead of inside it.
    void setInverted(bool inverted) { inverted_ = inverted; }
    bool isInverted() const { return inverted_; }

    /// Suspends all active clips, for drawing into another framebuffer. Returns the value to pass to resume()
    /// to restore them.
    static int suspend();
    static void resume(int suspended);

private:
    bool inverted_ = false;
};

}  // namespace engine
