#pragma once

#include <string>
#include <vector>

#include "Classes/DarvCore/QCoreLayer.h"
#include "tests/lumora/SceneTest.h"

/// A SceneTest that loads the game's screens from the scenes that it saves.
class ScreenTest : public lumora::SceneTest {
protected:
    using Names = std::vector<std::string>;

    /// Loads the screen, adds it to the scene, which then owns it, and steps a frame. Returns null if the
    /// file cannot be loaded.
    QCoreLayer* show(const std::string& file) {
        QCoreLayer* const layer = QCoreLayer::Layer(file);
        if (layer)
            scene->addChild(layer);
        step();
        return layer;
    }

    /// Animates the node to the right at 60 points per second.
    static void addWalk(const lumora::SceneSequence& sequence, const lumora::SceneNode& node, float seconds) {
        using lumora::values::position;
        node.set("position", position(0, 0));
        node.animate(sequence, "position", {{0, position(0, 0)}, {seconds, position(60 * seconds, 0)}});
    }
};
