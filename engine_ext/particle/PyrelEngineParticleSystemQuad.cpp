#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"

using engine::ParticleEmitter;

PyrelEngineParticleSystemQuad* PyrelEngineParticleSystemQuad::create() {
    return engine::create<PyrelEngineParticleSystemQuad>();
}

PyrelEngineParticleSystemQuad* PyrelEngineParticleSystemQuad::create(const std::string& file) {
    return engine::createWith<PyrelEngineParticleSystemQuad>(&ParticleEmitter::initWithFile, file);
}

PyrelEngineParticleSystemQuad* PyrelEngineParticleSystemQuad::create(const engine::ValueMap& dictionary) {
    return engine::createWith<PyrelEngineParticleSystemQuad>(&ParticleEmitter::initWithDictionary, dictionary,
                                                             std::string());
}

PyrelEngineParticleSystemQuad* PyrelEngineParticleSystemQuad::createWithTotalParticles(int count) {
    return engine::createWith<PyrelEngineParticleSystemQuad>(&ParticleEmitter::initWithTotalParticles, count);
}

void PyrelEngineParticleSystemQuad::resetTextureByKeyInfo(const std::set<std::string>& sheets) {
    showKeyFrameFrom(sheets);
}
