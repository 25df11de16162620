#pragma once

namespace engine {

/// Restricts drawing to a shape, in three steps that custom commands run in this order: onBeforeVisit(), the
/// shape is drawn, onAfterDrawStencil(), the content is drawn, onAfterVisit(). Nests up to the stencil
/// buffer's 8 bits.
class StencilState {
public:
    /// Prepares writing the shape.
    void onBeforeVisit();
    /// From writing to testing.
    void onAfterDrawStencil();
    /// Restores what was before.
    void onAfterVisit();

    /// When on, the content shows only outside the shape.
    void setInverted(bool inverted) { inverted_ = inverted; }
    bool isInverted() const { return inverted_; }

    /// Sets all restrictions aside, for drawing into another frame buffer, and answers what resume() needs
    /// to bring them back.
    static int suspend();
    static void resume(int suspended);

private:
    bool inverted_ = false;
};

}  // namespace engine
