/*
 * Gives each effect its shader program and handles the end of its run. init() leaves the effect
 * enabled, updateAll() advances it for its holder, and exitEffect() switches it off and tells the
 * listeners.
 */
#include "Classes/effects/visual/shaders/EffectNode.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "engine/render/GLProgramState.h"

using engine::GLProgram;

bool EffectNode::init() {
    if (!Node::init())
        return false;
    GLProgram* program = engine::GLProgramCache::getInstance()->getGLProgram(getCachedFragKey());
    // Only a program that the cache lacks is compiled from its files.
    if (!program) {
        const std::string vertexFile = getVertName();
        program =
            GLProgram::createWithFilenames(vertexFile.empty() ? "default.vsh" : vertexFile, getFragName());
    }
    setGLProgramState(engine::GLProgramState::create(program));
    setEffectEnable(true);
    return true;
}

// NOLINTNEXTLINE(performance-unnecessary-value-param)
void EffectNode::updateAll(engine::RefVector<EffectNode> effects, float dt) {
    for (EffectNode* effect : effects) {
        // Tested right before each update, as an effect earlier in the list may have switched this
        // one off.
        if (effect->isEffectEnable())
            effect->update(dt);
    }
}

engine::TexturedRect EffectNode::capturedPicture(const engine::Size& size) {
    engine::TexturedRect picture;
    picture.right = size.width;
    picture.top = size.height;
    // The v coordinate is 1 at the top, because OpenGL stores a picture drawn into a texture from
    // its bottom row up.
    picture.topLeft = {0, 1};
    picture.topRight = {1, 1};
    picture.bottomRight = {1, 0};
    return picture;
}

void EffectNode::exitEffect() {
    // One listener may release the effect before the next one is notified.
    const engine::RefPtr<EffectNode> alive(this);
    // Switched off first, so that listeners already find the effect disabled.
    setEffectEnable(false);
    engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent(EVENT_EFFECTNODE_EXIT, this);
}
