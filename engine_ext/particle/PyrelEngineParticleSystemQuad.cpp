#include "engine_ext/particle/PyrelEngineParticleSystemQuad.h"

void PyrelEngineParticleSystemQuad::resetTextureByKeyInfo(const std::set<std::string>& sheets) {
    showKeyFrameFrom(sheets);
}
