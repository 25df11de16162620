/*
 * Turns a parsed material file into a tree of techniques and passes, and applies a pass's render
 * state and shader program to GL. The read functions walk down the tree block by block:
 * "technique" blocks hold "pass" blocks, those hold "shader" blocks, and those hold "sampler"
 * blocks. Render state text goes through StateBlock::setState(), and shader values through
 * setUniform(), which picks the uniform's type from the value's form. When drawing, Pass::bind()
 * and Pass::unbind() have to be paired, because unbind() brings back the default state that other
 * drawing relies on.
 */
#include "engine/render/Material.h"

#include <algorithm>
#include <iterator>

#include "engine/app/Director.h"
#include "engine/render/Gl.h"
#include "engine/render/Properties.h"
#include "engine/texture/TextureCache.h"

namespace engine {

namespace {

// Maps a name in a material file to its GL constant. Names in the tables have to be in upper case,
// because constantNamed() converts only the name it looks up.
struct NamedConstant {
    std::string_view name;
    uint32_t value;
};

constexpr NamedConstant blendFactors[] = {
    {"ZERO", GL_ZERO},
    {"ONE", GL_ONE},
    {"SRC_COLOR", GL_SRC_COLOR},
    {"ONE_MINUS_SRC_COLOR", GL_ONE_MINUS_SRC_COLOR},
    {"SRC_ALPHA", GL_SRC_ALPHA},
    {"ONE_MINUS_SRC_ALPHA", GL_ONE_MINUS_SRC_ALPHA},
    {"DST_ALPHA", GL_DST_ALPHA},
    {"ONE_MINUS_DST_ALPHA", GL_ONE_MINUS_DST_ALPHA},
    {"DST_COLOR", GL_DST_COLOR},
    {"ONE_MINUS_DST_COLOR", GL_ONE_MINUS_DST_COLOR},
    {"SRC_ALPHA_SATURATE", GL_SRC_ALPHA_SATURATE},
};
constexpr NamedConstant cullSides[] = {
    {"FRONT", GL_FRONT}, {"BACK", GL_BACK}, {"FRONT_AND_BACK", GL_FRONT_AND_BACK}};
constexpr NamedConstant windings[] = {{"CW", GL_CW}, {"CCW", GL_CCW}};
constexpr NamedConstant depthFunctions[] = {
    {"NEVER", GL_NEVER},     {"LESS", GL_LESS},         {"EQUAL", GL_EQUAL},   {"LEQUAL", GL_LEQUAL},
    {"GREATER", GL_GREATER}, {"NOTEQUAL", GL_NOTEQUAL}, {"GEQUAL", GL_GEQUAL}, {"ALWAYS", GL_ALWAYS}};
constexpr NamedConstant wraps[] = {{"REPEAT", GL_REPEAT}, {"CLAMP_TO_EDGE", GL_CLAMP_TO_EDGE}};
constexpr NamedConstant magFilters[] = {{"NEAREST", GL_NEAREST}, {"LINEAR", GL_LINEAR}};

constexpr NamedConstant minFilters[] = {
    {"NEAREST", GL_NEAREST},
    {"LINEAR", GL_LINEAR},
    {"NEAREST_MIPMAP_NEAREST", GL_NEAREST_MIPMAP_NEAREST},
    {"LINEAR_MIPMAP_NEAREST", GL_LINEAR_MIPMAP_NEAREST},
    {"NEAREST_MIPMAP_LINEAR", GL_NEAREST_MIPMAP_LINEAR},
    {"LINEAR_MIPMAP_LINEAR", GL_LINEAR_MIPMAP_LINEAR},
};

// Converts ASCII letters only and ignores the locale, so keywords compare the same on every
// device.
std::string upperCase(std::string_view text) {
    std::string upper(text);
    for (char& c : upper)
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    return upper;
}

// Returns the constant with this name, ignoring case, or `fallback` if there is none.
template <size_t count>
uint32_t constantNamed(const NamedConstant (&table)[count], std::string_view name, uint32_t fallback) {
    const std::string upper = upperCase(name);
    const auto* const found = std::find_if(std::begin(table), std::end(table),
                                           [&](const NamedConstant& entry) { return entry.name == upper; });
    return found == std::end(table) ? fallback : found->value;
}

void setEnabled(GLenum capability, bool enabled) {
    if (enabled)
        gl::Enable(capability);
    else
        gl::Disable(capability);
}

// Returns `root` if it has a type, otherwise its first block, or null if it has no blocks.
const Properties* materialBlock(const Properties& root) {
    // A root that comes straight from the parser has no type, so a file's first top-level block is
    // taken as the material and later ones are ignored. A caller can also pass a typed block
    // directly.
    if (!root.getNamespace().empty())
        return &root;
    return root.getBlocks().empty() ? nullptr : root.getBlocks().front().get();
}

void readRenderState(const Properties& block, StateBlock* state) {
    // Entries are applied in file order, so the last of several equal keys wins: "blend = true"
    // followed by "blend = false" leaves blending off.
    for (const auto& [key, value] : block.getEntries())
        state->setState(key, value);
}

}  // namespace

uint32_t blendFactorNamed(std::string_view name) {
    return constantNamed(blendFactors, name, GL_ONE);
}

void StateBlock::setState(const std::string& key, const std::string& value) {
    // Flags are case-sensitive, unlike constant names: "true" switches one on, and anything else,
    // even "TRUE", switches it off.
    const bool on = value == "true";
    if (key == "blend")
        blend = on;
    else if (key == "blendSrc")
        blendFunc.src = blendFactorNamed(value);
    else if (key == "blendDst")
        blendFunc.dst = blendFactorNamed(value);
    else if (key == "cullFace")
        cullFace = on;
    else if (key == "cullFaceSide")
        cullSide = constantNamed(cullSides, value, GL_BACK);
    else if (key == "frontFace")
        frontFace = constantNamed(windings, value, GL_CCW);
    else if (key == "depthTest")
        depthTest = on;
    else if (key == "depthWrite")
        depthWrite = on;
    else if (key == "depthFunc")
        depthFunc = constantNamed(depthFunctions, value, GL_LESS);
}

// Sets each value even when its feature is disabled, so nothing of an earlier pass's state block
// carries over into this one.
void StateBlock::bind() const {
    setEnabled(GL_BLEND, blend);
    gl::BlendFunc(blendFunc.src, blendFunc.dst);
    setEnabled(GL_CULL_FACE, cullFace);
    gl::CullFace(cullSide);
    gl::FrontFace(frontFace);
    setEnabled(GL_DEPTH_TEST, depthTest);
    gl::DepthMask(depthWrite);
    gl::DepthFunc(depthFunc);
}

// Leaves the blend factors, cull side, winding and depth function as they are, so code that
// depends on one of these has to set it itself. Depth writes have to come back on because GL's
// depth clear obeys the depth mask too.
void StateBlock::restore() {
    gl::Enable(GL_BLEND);
    gl::Disable(GL_CULL_FACE);
    gl::Disable(GL_DEPTH_TEST);
    gl::DepthMask(GL_TRUE);
}

Pass* Pass::create() {
    Pass* const pass = new Pass();
    pass->autorelease();
    return pass;
}

Pass* Pass::clone() const {
    Pass* const copy = create();
    copy->name = name;
    copy->stateBlock = stateBlock;
    // Sharing the program state would let a uniform set on the copy change the original. A pass
    // that has no program state gets a copy without one.
    if (programState_)
        copy->programState_ = programState_->clone();
    return copy;
}

void Pass::bind(const Mat4& modelView) {
    stateBlock.bind();
    // Without a program state only the render state is set, and the caller has to supply the
    // program.
    if (programState_)
        programState_->apply(modelView);
}

void Pass::unbind() {
    StateBlock::restore();
}

Technique* Technique::create(const std::string& name) {
    Technique* const technique = new Technique();
    technique->name = name;
    technique->autorelease();
    return technique;
}

Technique* Technique::clone() const {
    Technique* const copy = create(name);
    copy->stateBlock = stateBlock;
    // Passes are cloned rather than shared, because each one carries uniforms and a state block
    // that can be changed.
    for (const Pass* pass : passes)
        copy->passes.pushBack(pass->clone());
    return copy;
}

// Builds a deep copy with a reference count of its own. `current_` can't simply be copied, as it
// would point at a technique that the other material owns.
Material::Material(const Material& other)
    : RefCounted(), name_(other.name_), stateBlock_(other.stateBlock_), materialPath_(other.materialPath_) {
    for (const Technique* technique : other.techniques_) {
        // addTechnique() makes the first clone current, and the check below then corrects that. If
        // the original has techniques A and B with B current, the clone of A is current for one
        // step until the clone of B replaces it. Comparing pointers rather than names keeps this
        // right when two techniques share a name.
        addTechnique(technique->clone());
        if (technique == other.current_)
            current_ = techniques_.back();
    }
}

Material* Material::clone() const {
    // This builds a plain Material, so a subclass has to override clone() to keep its own type and
    // fields.
    Material* const copy = new Material(*this);
    copy->autorelease();
    return copy;
}

Material* Material::createWithFilename(const std::string& path) {
    const std::unique_ptr<Properties> root = Properties::createFromFile(path);
    // Null covers both a file that cannot be read and one that cannot be parsed. The property tree
    // is freed on return.
    return root ? createWithProperties(*root) : nullptr;
}

Material* Material::createWithProperties(const Properties& root) {
    const Properties* const block = materialBlock(root);
    if (!block)
        return nullptr;
    Material* const material = new Material();
    material->autorelease();
    material->name_ = block->getId();
    // Blocks of other types are skipped. A material without any technique block is still returned,
    // and its getTechnique() is then null.
    for (const auto& child : block->getBlocks()) {
        if (child->getNamespace() == "technique")
            material->readTechnique(*child);
        else if (child->getNamespace() == "renderState")
            readRenderState(*child, &material->stateBlock_);
    }
    return material;
}

void Material::readTechnique(const Properties& block) {
    Technique* const technique = Technique::create(block.getId());
    // The technique joins the list before it is filled. That works because the list holds the same
    // object that the loop below goes on to change.
    addTechnique(technique);
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "renderState") {
            readRenderState(*child, &technique->stateBlock);
        } else if (child->getNamespace() == "pass") {
            Pass* const pass = Pass::create();
            technique->passes.pushBack(pass);
            readPass(*child, pass);
        }
    }
}

void Material::readPass(const Properties& block, Pass* pass) {
    pass->name = block.getId();
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "renderState")
            readRenderState(*child, &pass->stateBlock);
        else if (child->getNamespace() == "shader")
            readShader(*child, pass);
    }
}

void Material::readShader(const Properties& block, Pass* pass) {
    // Both shaders are required. Without them the pass stays without a program state, and the
    // block's uniforms and samplers are not read.
    if (!block.exists("vertexShader") || !block.exists("fragmentShader"))
        return;
    // Used only to get hold of the program; the values below go into a separate state.
    const GLProgramState* const shared = GLProgramState::getOrCreateWithShaders(
        block.getString("vertexShader"), block.getString("fragmentShader"), block.getString("defines"));
    if (!shared)
        return;
    // Another material may use the same shaders with other values.
    GLProgramState* const state = GLProgramState::create(shared->getGLProgram());
    pass->setGLProgramState(state);
    // The entries include "vertexShader", "fragmentShader" and "defines" as well as uniforms.
    // setUniform() normally drops those three, since their text is not numeric and the program has
    // no uniform of that name.
    for (const auto& [key, value] : block.getEntries())
        setUniform(state, block, key);
    for (const auto& child : block.getBlocks()) {
        if (child->getNamespace() == "sampler")
            readSampler(*child, state);
    }
}

void Material::readSampler(const Properties& block, GLProgramState* state) {
    Texture* const texture = Director::getInstance()->getTextureCache()->addImage(block.getString("path"));
    // A missing image only skips this sampler, and the rest of the shader block is still read.
    if (!texture)
        return;
    // Unlike the render state flags, this one ignores case, and readTexParams() tests it in the
    // same way so that the default filter matches.
    if (upperCase(block.getString("mipmap")) == "TRUE")
        texture->generateMipmap();
    texture->setTexParameters(readTexParams(block));
    // The block's id is the name of the sampler uniform: "sampler u_normal { ... }" sets u_normal.
    state->setUniformTexture(block.getId(), texture);
}

// Each getter succeeds only for its exact count of numbers, so at most one branch fits: "1, 0, 0"
// becomes a Vec3 and "0.5" a float. Other text is taken as the name of an automatic binding,
// provided that the program has such a uniform. For a repeated key the getters return the first
// value.
void Material::setUniform(GLProgramState* state, const Properties& block, const std::string& key) {
    Vec2 vec2;
    Vec3 vec3;
    Vec4 vec4;
    Mat4 mat4;
    if (block.getVec2(key, &vec2))
        state->setUniformVec2(key, vec2);
    else if (block.getVec3(key, &vec3))
        state->setUniformVec3(key, vec3);
    else if (block.getVec4(key, &vec4))
        state->setUniformVec4(key, vec4);
    else if (block.getMat4(key, &mat4))
        state->setUniformMat4(key, mat4);
    else if (block.getType(key) == Properties::Type::Number)
        state->setUniformFloat(key, block.getFloat(key));
    else if (state->hasUniform(key))
        state->setParameterAutoBinding(key, block.getString(key));
}

Texture::TexParams Material::readTexParams(const Properties& sampler) {
    const bool mipmaps = upperCase(sampler.getString("mipmap")) == "TRUE";
    // A mipmap filter on a texture without mipmaps makes it incomplete in GL, so it is the default
    // only when mipmaps are requested. An explicit "minFilter" takes precedence either way.
    const uint32_t minFilter = mipmaps ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR;
    return {constantNamed(minFilters, sampler.getString("minFilter"), minFilter),
            constantNamed(magFilters, sampler.getString("magFilter"), GL_LINEAR),
            constantNamed(wraps, sampler.getString("wrapS"), GL_CLAMP_TO_EDGE),
            constantNamed(wraps, sampler.getString("wrapT"), GL_CLAMP_TO_EDGE)};
}

Technique* Material::getTechniqueByName(const std::string& name) const {
    // If several techniques share a name, the first one is found.
    for (Technique* technique : techniques_) {
        if (technique->name == name)
            return technique;
    }
    return nullptr;
}

void Material::setTechnique(const std::string& name) {
    if (Technique* const technique = getTechniqueByName(name))
        current_ = technique;
}

void Material::addTechnique(Technique* technique) {
    techniques_.pushBack(technique);
    // `current_` does not retain the technique; it stays valid because `techniques_` does.
    if (!current_)
        current_ = technique;
}

}  // namespace engine
