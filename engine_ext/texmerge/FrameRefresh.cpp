#include "engine_ext/texmerge/FrameRefresh.h"

#include "engine/particle/ParticleSystemQuad.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/SpriteFrame.h"
#include "engine/texture/SpriteFrameCache.h"
#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"

namespace mtp {

namespace {

bool refreshKeepingBlend(engine::Sprite* sprite, const std::set<std::string>& sheets,
                         SpriteRefresh refreshSprite) {
    const engine::BlendFunc blend = sprite->getBlendFunc();
    if (!refreshSprite(sprite, sheets))
        return false;
    sprite->setBlendFunc(blend);
    return true;
}

/// Returns false if the node is not a particle system of type `System`.
template <typename System>
bool refreshParticles(engine::Node* node, const std::set<std::string>& sheets) {
    System* const system = dynamic_cast<System*>(node);
    if (!system)
        return false;
    const engine::BlendFunc blend = system->getBlendFunc();
    system->resetTextureByKeyInfo(sheets);
    system->setBlendFunc(blend);
    return true;
}

}  // namespace

bool refreshNamedFrame(engine::Sprite* sprite, const std::set<std::string>& sheets) {
    const engine::RefPtr<engine::SpriteFrame> current = sprite->getSpriteFrame();
    if (!current || current->getName().empty())
        return false;
    engine::SpriteFrame* const frame =
        engine::SpriteFrameCache::getInstance()->getSpriteFrameByName(current->getName(), sheets);
    if (!frame)
        return true;
    const engine::Size size = sprite->getContentSize();
    sprite->setSpriteFrame(frame);
    if (size != current->getOriginalSize())
        sprite->setContentSize(size);
    return true;
}

bool refreshNode(engine::Node* node, const std::set<std::string>& sheets, SpriteRefresh refreshSprite) {
    if (auto* const sprite = dynamic_cast<engine::Sprite*>(node))
        return refreshKeepingBlend(sprite, sheets, refreshSprite);
    if (auto* const timer = dynamic_cast<engine::ProgressTimer*>(node)) {
        if (!timer->getSprite() || !refreshKeepingBlend(timer->getSprite(), sheets, refreshSprite))
            return false;
        timer->resetBySpriteFrame();
        return true;
    }
    return refreshParticles<PyrelEngineParticleSystemQuad>(node, sheets) ||
           refreshParticles<engine::ParticleSystemQuad>(node, sheets);
}

}  // namespace mtp
