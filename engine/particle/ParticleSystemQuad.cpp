/*
 * Shows the key frame again from the given sheets, or else from the stored ones.
 */
#include "engine/particle/ParticleSystemQuad.h"

namespace engine {

void ParticleSystemQuad::resetTextureByKeyInfo(const std::set<std::string>& sheets) {
    if (!showKeyFrameFrom(sheets))
        showKeyFrameFrom(getKeySheets());
}

}  // namespace engine
