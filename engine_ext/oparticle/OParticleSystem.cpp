#include "engine_ext/oparticle/OParticleSystem.h"

#include "engine/render/Material.h"
#include "engine/texture/Texture.h"

namespace OPX {

OParticleSystem* OParticleSystem::create() {
    return engine::create<OParticleSystem>();
}

OParticleSystem::~OParticleSystem() = default;

bool OParticleSystem::init() {
    return Node::init();
}

void OParticleSystem::onEnter() {
    AwakeFromLoad();
    Node::onEnter();
}

void OParticleSystem::onExit() {
    Node::onExit();
}

void OParticleSystem::AwakeFromLoad() {}
void OParticleSystem::triggerLumoraTimelineEvent(int) {}
void OParticleSystem::GetNumTiles(int& tilesX, int& tilesY) const {
    tilesX = tilesY = 1;
}

}  // namespace OPX
