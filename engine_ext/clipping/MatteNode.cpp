/*
 * Draws one picture through another by rendering both into textures and multiplying them in a
 * fragment shader. Children pass through fit(), accepts() and giveRole(), which size them, refuse
 * unsuitable ones and store the rest as background or mask. On each draw, both stored nodes must
 * still be children; their textures, the chosen algorithm and the blend function then go into a
 * single quad command.
 */
#include "engine_ext/clipping/MatteNode.h"

#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine_ext/clipping/MatteRenderNode.h"

using engine::GLProgram;
using engine::GLProgramState;
using engine::Node;
using engine::Texture;

namespace {

// One of the four factors is 1 and the others are 0, so the sum picks a single term. Where the
// mask's alpha is 0.25, Alpha keeps a quarter of the background and InvertedAlpha three quarters.
// All four channels are scaled, which keeps the colour premultiplied. The mask is premultiplied as
// well, so half-transparent white has a luma of 0.5.
constexpr const char* matteShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 v_texCoord;
uniform sampler2D u_background;
uniform sampler2D u_mask;
uniform float u_alpha;
uniform float u_invert_alpha;
uniform float u_luma;
uniform float u_invert_luma;
void main() {
    vec4 mask = texture2D(u_mask, v_texCoord);
    float luma = dot(mask.rgb, vec3(0.299, 0.587, 0.114));
    float passed = u_alpha * mask.a + u_invert_alpha * (1.0 - mask.a) + u_luma * luma +
                   u_invert_luma * (1.0 - luma);
    gl_FragColor = texture2D(u_background, v_texCoord) * passed;
}
)";

// The program is built on first use and then shared through the cache. The result can be null,
// which makes init() fail.
GLProgram* matteProgram() {
    constexpr const char* key = "matteshader";
    engine::GLProgramCache* const programs = engine::GLProgramCache::getInstance();
    if (!programs->getGLProgram(key))
        programs->addGLProgram(GLProgram::createWithFragment(matteShader), key);
    return programs->getGLProgram(key);
}

}  // namespace

MatteNode* MatteNode::create() {
    MatteNode* const node = createFromLumora();
    if (node)
        node->initMatteNodes();
    return node;
}

MatteNode* MatteNode::createFromLumora() {
    return engine::create<MatteNode>();
}

MatteNode::~MatteNode() = default;

bool MatteNode::init() {
    GLProgram* const program = matteProgram();
    if (!program || !Node::init())
        return false;
    // Each node needs its own program state, because each has different textures.
    setGLProgramState(GLProgramState::create(program));
    setIgnoreAnchorPointForPosition(false);
    setAnchorPoint({0.5f, 0.5f});
    initContentSize();
    return true;
}

void MatteNode::initContentSize() {
    setContentSize({100, 100});
}

// Relies on accepts() to drop what is not needed: with one child present, the second call here
// adds nothing.
void MatteNode::initMatteNodes() {
    addChild(MatteRenderNode::create());
    addChild(MatteRenderNode::create());
}

void MatteNode::setContentSize(const engine::Size& size) {
    Node::setContentSize(size);
    // With equal sizes, both textures cover the same area and can share one texture coordinate.
    for (Node* child : children_)
        child->setContentSize(size);
}

void MatteNode::addChild(Node* child) {
    // The child count as z-order puts a new child above the earlier one: the first gets 0, the
    // second 1.
    addChild(child, static_cast<int>(getChildrenCount()));
}

void MatteNode::addChild(Node* child, int localZOrder, int tag) {
    fit(child);
    if (!accepts(child))
        return;
    Node::addChild(child, localZOrder, tag);
    giveRole(child);
}

void MatteNode::addChild(Node* child, int localZOrder, std::string_view name) {
    fit(child);
    if (!accepts(child))
        return;
    Node::addChild(child, localZOrder, name);
    giveRole(child);
}

void MatteNode::fit(Node* child) const {
    if (child)
        child->setContentSize(contentSize_);
}

bool MatteNode::accepts(const Node* child) const {
    // The cast also refuses a null child, so giveRole() is not reached with one.
    return getChildrenCount() < 2 && dynamic_cast<const MatteRenderNode*>(child);
}

void MatteNode::giveRole(Node* child) {
    // The parent is checked in case Node::addChild() did not take the child. If the background was
    // removed earlier, the next child added becomes the background again, even if a mask exists.
    // The static cast depends on the type check in accepts().
    if (child->getParent() == this)
        (isShown(background_) ? mask_ : background_) = static_cast<MatteRenderNode*>(child);
}

bool MatteNode::isShown(const engine::RefPtr<MatteRenderNode>& picture) const {
    return picture && picture->getParent() == this;
}

void MatteNode::addBackgroundNode(Node* node) {
    if (isShown(background_))
        background_->addChild(node);
}

void MatteNode::addMaskNode(Node* node) {
    if (isShown(mask_))
        mask_->addChild(node);
}

void MatteNode::updateSubNode(MatteRenderNode* renderNode, std::string_view name) {
    // This changes only the stored reference. A node that is not a child of this one fails
    // isShown(), and draw() then skips everything.
    if (name == "Background")
        background_ = renderNode;
    else if (name == "Mask")
        mask_ = renderNode;
}

void MatteNode::draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) {
    if (!isShown(background_) || !isShown(mask_))
        return;
    Texture* const background = background_->renderTexture();
    Texture* const mask = mask_->renderTexture();
    if (!background || !mask)
        return;

    GLProgramState* const state = getGLProgramState();
    state->setUniformTexture("u_background", background);
    state->setUniformTexture("u_mask", mask);
    state->setUniformFloat("u_alpha", algorithmType_ == AlgorithmType::Alpha);
    state->setUniformFloat("u_invert_alpha", algorithmType_ == AlgorithmType::InvertedAlpha);
    state->setUniformFloat("u_luma", algorithmType_ == AlgorithmType::Luminance);
    state->setUniformFloat("u_invert_luma", algorithmType_ == AlgorithmType::InvertedLuminance);

    // The render targets already hold premultiplied colours.
    const engine::BlendFunc blend{blend_.src == GL_SRC_ALPHA ? GL_ONE : blend_.src, blend_.dst};
    setupVertices();
    // The command and the quad are members, so the pointers handed over here outlive this call.
    command_.init(getGlobalZOrder(), background, state, blend, &quad_, 1, transform, flags);
    renderer->addCommand(&command_);
}

void MatteNode::setupVertices() {
    const auto [width, height] = contentSize_;
    // Only the coordinates that depend on the size are set. The texture starts with the bottom
    // row, so the top corners get a vertical texture coordinate of 1.
    quad_.topLeft.y = quad_.topRight.y = height;
    quad_.topRight.x = quad_.bottomRight.x = width;
    quad_.topLeft.texCoord = {0, 1};
    quad_.topRight.texCoord = {1, 1};
    quad_.bottomRight.texCoord = {1, 0};
}
