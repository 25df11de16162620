/*
 * Moves what sprites, progress timers and particle systems show to the sheets of newly merged
 * pages. refreshNode picks the way by node type and leaves sprites to the caller's function, while
 * refreshPicture does the lookup by frame name that both sprite types share. isMoved first keeps
 * out pictures that the area has not merged.
 */
#include "engine_ext/texmerge/FrameRefresh.h"

#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Scale9Sprite.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"
#include "engine_ext/texmerge/ModArea.h"

namespace mtp {

namespace {

// Without an area, everything counts as moved, even a missing frame. With one, both frame name and
// sheet must match.
bool isMoved(const engine::SpriteFrame* frame, const NewSheets& sheets) {
    return !sheets.area || (frame && sheets.area->hasMerged(frame->getName(), frame->getPlist()));
}

// True means that the picture was one to look up, not that it changed: if the sheets lack the
// frame, it stays as it is and the result is still true.
template <typename Picture>
bool refreshPicture(Picture* picture, const NewSheets& sheets) {
    // Holds a reference, because the old frame is still needed after the sprite has let go of it.
    const engine::RefPtr<engine::SpriteFrame> current = picture->getSpriteFrame();
    if (!current || current->getName().empty() || !isMoved(current.get(), sheets))
        return false;
    engine::SpriteFrame* const frame =
        engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(current->getName(), sheets.names);
    if (!frame)
        return true;
    const engine::Size size = picture->getContentSize();
    const engine::BlendFunc blend = picture->getBlendFunc();
    picture->setSpriteFrame(frame);
    picture->setBlendFunc(blend);
    // A size unlike the old frame's original size means that the sprite was stretched. A frame of
    // 40x20 shown at 80x20 gets 80x20 back; shown at 40x20, it takes what the new frame sets.
    if (size != current->getOriginalSize())
        picture->setContentSize(size);
    return true;
}

/// Returns false if the node is not a particle system of type `System`.
template <typename System>
bool refreshParticles(engine::Node* node, const NewSheets& sheets) {
    System* const system = dynamic_cast<System*>(node);
    if (!system || !isMoved(system->getDisplayFrame(), sheets))
        return false;
    const engine::BlendFunc blend = system->getBlendFunc();
    system->resetTextureByKeyInfo(sheets.names);
    system->setBlendFunc(blend);
    return true;
}

}  // namespace

bool refreshNamedFrame(engine::Sprite* sprite, const NewSheets& sheets) {
    const engine::SpriteFrame* const frame = sprite->getSpriteFrame();
    // A differing rectangle means that the sprite shows only a part of its frame, which setting a
    // new frame would lose.
    return frame && sprite->getTextureRect() == frame->getRectInPixels() && refreshPicture(sprite, sheets);
}

bool refreshNamedFrame(engine::Scale9Sprite* sprite, const NewSheets& sheets) {
    return refreshPicture(sprite, sheets);
}

bool refreshNode(engine::Node* node, const NewSheets& sheets, SpriteRefresh refreshSprite) {
    if (auto* const sprite = dynamic_cast<engine::Sprite*>(node))
        return refreshSprite(sprite, sheets);
    if (auto* const timer = dynamic_cast<engine::ProgressTimer*>(node)) {
        if (!timer->getSprite() || !refreshSprite(timer->getSprite(), sheets))
            return false;
        // The timer must be rebuilt from its sprite, whose frame may have changed.
        timer->resetBySpriteFrame();
        return true;
    }
    return refreshParticles<PyrelEngineParticleSystemQuad>(node, sheets) ||
           refreshParticles<engine::ParticleSystemQuad>(node, sheets);
}

}  // namespace mtp
