/*
 * Swaps the piece's current scene for a new one, which becomes its child.
 */
#include "Classes/pieces/SceneCandy.h"

#include "Classes/effects/BoardEffects.h"

QCoreLayer* SceneCandy::showScene(const std::string& name) {
    if (scene_)
        scene_->removeFromParent();
    scene_ = createFadingScene(name + ".lumora");
    addChild(scene_.get());
    return scene_.get();
}
