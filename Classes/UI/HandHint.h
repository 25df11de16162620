#pragma once

#include <string>

#include "engine/base/WeakPtr.h"

class QCoreLayer;

namespace engine {
class Node;
}

/// A hand that points at a button of a screen. The screen's scene has a placeholder for it, inside an anchor
/// node whose visibility is the hand's.
class HandHint {
public:
    /// Puts a hand in the place of the screen's member `placeholder`, under the member "nd_" + `placeholder`,
    /// which owns it. If either member or the hand's scene is missing, there is no hand.
    void place(const QCoreLayer& screen, const std::string& placeholder);

    /// Shows the hand and restarts its motion.
    void show() const;
    void hide() const;

private:
    engine::WeakPtr<engine::Node> anchor_;
    engine::WeakPtr<QCoreLayer> hand_;
};
