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

private:
    bool inverted_ = false;
    // The state before this one, to restore.
    int layerBit_ = 0;
    bool previousEnabled_ = false;
    int previousFunc_ = 0;
    int previousRef_ = 0;
    int previousValueMask_ = 0;
    int previousWriteMask_ = 0;
    int previousFail_ = 0;
    int previousDepthFail_ = 0;
    int previousPass_ = 0;
    bool previousDepthWrite_ = true;
};

}  // namespace engine
