#pragma once

#include <string>

#include "Classes/DarvCore/QCoreLayer.h"
#include "Classes/pieces/GameCandy.h"

/// A piece that is drawn by a scene file.
class SceneCandy : public GameCandy {
protected:
    using GameCandy::GameCandy;

    /// Shows the scene NAME.lumora in place of the current one, and returns it. If the file cannot be read,
    /// the piece shows nothing.
    QCoreLayer* showScene(const std::string& name);
    /// Plays a timeline of the scene.
    void play(const std::string& timeline) { scene_->iPlayAnim(timeline); }

private:
    engine::WeakPtr<QCoreLayer> scene_;
};
