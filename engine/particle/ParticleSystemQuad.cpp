#include "engine/particle/ParticleSystemQuad.h"

namespace engine {

ParticleSystemQuad* ParticleSystemQuad::create() {
    return engine::create<ParticleSystemQuad>();
}

ParticleSystemQuad* ParticleSystemQuad::create(const std::string& file) {
    return createWith<ParticleSystemQuad>(&ParticleEmitter::initWithFile, file);
}

ParticleSystemQuad* ParticleSystemQuad::create(const ValueMap& dictionary) {
    return createWith<ParticleSystemQuad>(&ParticleEmitter::initWithDictionary, dictionary, std::string());
}

ParticleSystemQuad* ParticleSystemQuad::createWithTotalParticles(int count) {
    return createWith<ParticleSystemQuad>(&ParticleEmitter::initWithTotalParticles, count);
}

void ParticleSystemQuad::resetTextureByKeyInfo(const std::set<std::string>& sheets) {
    if (!showKeyFrameFrom(sheets))
        showKeyFrameFrom(getKeySheets());
}

}  // namespace engine
