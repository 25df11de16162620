/*
 * Draws a triangle mesh with one sprite frame repeated across it. The mesh and the frame may
 * arrive in either order, because loading either one runs layTiles(), which measures each vertex
 * in tiles and marks the vertex buffer as outdated. draw() only queues a command. When the
 * renderer runs it, onDraw() sets the uniforms, uploads the mesh if needed and draws it, and the
 * fragment shader folds the tile coordinates back into the frame's part of the texture.
 */
#include "engine_ext/sprite/TiledPolygonSprite.h"

#include <algorithm>
#include <cstddef>

#include "engine/app/Director.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/render/GLProgramState.h"
#include "engine/render/Gl.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/texture/SpriteFrame.h"
#include "engine_ext/proto/PrototTriangle.pb.h"

using engine::GLProgram;
using engine::GLProgramState;
using engine::SpriteFrame;
using engine::Texture;

namespace {

// The mesh supplies only x and y for a_position; GL fills in z = 0 and w = 1.
constexpr const char* vertexShader = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
uniform mat4 u_modelview;
varying vec2 v_texCoord;
void main() {
    gl_Position = u_projection * u_modelview * a_position;
    v_texCoord = a_texCoord;
}
)";

// fract() makes the tiles repeat inside the frame's rectangle. With offset 0.25 and size 0.5, the
// coordinate 1.5 becomes 0.5 * 0.5 + 0.25 = 0.5. Large coordinates leave fewer bits for the
// fraction, hence high precision where the device has it.
constexpr const char* fragmentShader = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
varying vec2 v_texCoord;
uniform sampler2D u_tex_r;
uniform vec2 u_texRectOffset;
uniform vec2 u_texRectSize;
void main() {
    vec2 place = fract(v_texCoord) * u_texRectSize + u_texRectOffset;
    gl_FragColor = vec4(texture2D(u_tex_r, place).rgb, 1.0);
}
)";

// The program is compiled once and then found by its key. onDraw() sets the frame's uniforms
// before each draw, so sprites may share a state without using each other's values.
GLProgramState* tiledState() {
    constexpr const char* key = "tiledPolygon";
    engine::GLProgramCache* const programs = engine::GLProgramCache::getInstance();
    if (!programs->getGLProgram(key))
        programs->addGLProgram(GLProgram::createWithByteArrays(vertexShader, fragmentShader), key);
    return GLProgramState::getOrCreateWithGLProgramName(key);
}

}  // namespace

TiledPolygonSprite* TiledPolygonSprite::create() {
    return engine::create<TiledPolygonSprite>();
}

TiledPolygonSprite::TiledPolygonSprite() {
    command_.func = [this] { onDraw(); };
}

TiledPolygonSprite::~TiledPolygonSprite() {
    if (vertexBuffer_)
        gl::DeleteBuffers(1, &vertexBuffer_);
}

bool TiledPolygonSprite::init() {
    setGLProgramState(tiledState());
    // onDraw() uses the program state without a null check, so a sprite without one must not be
    // created.
    return getGLProgramState() && Sprite::init();
}

void TiledPolygonSprite::setPbvertsFile(const std::string& name) {
    if (name == pbvertsFile_)
        return;
    // The name is stored before loading, so repeating a name does not read the file again,
    // whatever the outcome was.
    pbvertsFile_ = name;

    std::vector<uint8_t> bytes;
    PrototTriangle::TriangleInfo triangles;
    if (engine::FileUtils::getInstance()->getContents(name, &bytes) != engine::FileUtils::Status::OK) {
        mesh_.clear();
    } else if (!triangles.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        engine::log("%s is no triangle file", name.c_str());
    } else if (!readMesh(triangles)) {
        // readMesh() has already added the corners before the bad one, so the partial mesh must
        // go.
        engine::log("%s: a triangle has a corner that is not there", name.c_str());
        mesh_.clear();
    }
}

/// Builds the mesh. Returns false if a vertex index is out of range.
bool TiledPolygonSprite::readMesh(const PrototTriangle::TriangleInfo& triangles) {
    const auto& coordinates = triangles.vertexcoords();
    // An odd last coordinate is ignored: 7 numbers make 3 pairs, so the valid indices are 0 to 2.
    const int pairs = coordinates.size() / 2;
    mesh_.clear();
    mesh_.reserve(static_cast<size_t>(triangles.vertexindex_size()));
    // Indices are resolved here, so shared corners are duplicated and each three consecutive
    // vertices form a triangle for glDrawArrays.
    for (const int index : triangles.vertexindex()) {
        if (index < 0 || index >= pairs)
            return false;
        mesh_.push_back({{coordinates[2 * index], coordinates[2 * index + 1]}, {}});
    }

    // The bounding box covers all coordinates, even those that no triangle uses.
    if (pairs > 0)
        meshTopLeft_ = {coordinates[0], coordinates[1]};
    // The y axis points up, so the upper left corner has the smallest x and the largest y.
    for (int i = 1; i < pairs; ++i) {
        meshTopLeft_.x = std::min(meshTopLeft_.x, coordinates[2 * i]);
        meshTopLeft_.y = std::max(meshTopLeft_.y, coordinates[2 * i + 1]);
    }
    layTiles();
    return true;
}

void TiledPolygonSprite::layTiles() {
    for (MeshVertex& vertex : mesh_) {
        // With the corner at (0, 100) and tiles of 50 by 20, a vertex at (75, 55) gets x = 1.5 and
        // y = 2.25, counted downwards. For a turned frame this becomes (-2.25, 1.5), which fract()
        // maps to (0.75, 0.5).
        const float x = (vertex.position.x - meshTopLeft_.x) / tileSize_.width;
        const float y = (meshTopLeft_.y - vertex.position.y) / tileSize_.height;
        vertex.texCoord = isStoredTurned_ ? engine::Vec2(-y, x) : engine::Vec2(x, y);
    }
    uploaded_ = false;
}

void TiledPolygonSprite::setSpriteFrame(const std::string& name) {
    setSpriteFrame(frameNamed(name));
}

void TiledPolygonSprite::setSpriteFrame(SpriteFrame* frame) {
    frame_ = frame;
    Texture* const texture = frame ? frame->getTexture() : nullptr;
    if (!texture)
        return;
    if (engine::Material* const material = getCustomMaterial())
        material->setParamsTexture(frame);

    // This comparison must come before texture_ is assigned. Frames that share a texture then do
    // not set its parameters again.
    if (texture != texture_.get())
        texture->setTexParameters({GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT});
    texture_ = texture;
    // These copies are all that drawing needs from the frame.
    textureArea_ = frame->getTextureArea();
    isStoredTurned_ = frame->isRotated();
    tileSize_ = frame->getOriginalSize();
    layTiles();
}

void TiledPolygonSprite::draw(engine::Renderer* renderer, const engine::Mat4& transform, uint32_t flags) {
    if (!texture_ || mesh_.empty())
        return;
    applyMaterial();
    command_.init(getGlobalZOrder(), transform, flags);
    renderer->addCommand(&command_);
}

void TiledPolygonSprite::onDraw() {
    engine::StateBlock::restore();
    gl::BlendFunc(engine::BlendFunc::premultiplied.src, engine::BlendFunc::premultiplied.dst);
    gl::ActiveTexture(GL_TEXTURE0);
    gl::BindTexture(GL_TEXTURE_2D, texture_->getName());
    GLProgramState* const state = getGLProgramState();
    state->setUniformMat4("u_modelview", command_.transform);
    state->setUniformVec2("u_texRectOffset", textureArea_.origin);
    state->setUniformVec2("u_texRectSize", {textureArea_.size.width, textureArea_.size.height});
    // The uniforms must be set before this call for them to reach this draw.
    state->apply(command_.transform);

    // This must come before the attribute pointers, which are offsets into the buffer that is
    // bound when they are set.
    uploadMesh();
    gl::EnableVertexAttribArray(GLProgram::attributePosition);
    // The mesh has no colors, and an array left enabled by an earlier draw would make GL read data
    // that is not there.
    gl::DisableVertexAttribArray(GLProgram::attributeColor);
    gl::EnableVertexAttribArray(GLProgram::attributeTexCoord);
    gl::VertexAttribPointer(GLProgram::attributePosition, 2, GL_FLOAT, GL_FALSE, sizeof(MeshVertex),
                            reinterpret_cast<const void*>(offsetof(MeshVertex, position)));
    gl::VertexAttribPointer(GLProgram::attributeTexCoord, 2, GL_FLOAT, GL_FALSE, sizeof(MeshVertex),
                            reinterpret_cast<const void*>(offsetof(MeshVertex, texCoord)));
    gl::DrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(mesh_.size()));
    // With a buffer still bound, later code that passes client memory to GL would have its
    // pointers taken for offsets.
    gl::BindBuffer(GL_ARRAY_BUFFER, 0);

    engine::Renderer* const renderer = engine::Director::getInstance()->getRenderer();
    renderer->addDrawnBatches(1);
    renderer->addDrawnVertices(mesh_.size());
}

/// Uploads the mesh if it has changed, and leaves the vertex buffer bound.
void TiledPolygonSprite::uploadMesh() {
    if (!vertexBuffer_)
        gl::GenBuffers(1, &vertexBuffer_);
    gl::BindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    if (!uploaded_)
        gl::BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh_.size() * sizeof(MeshVertex)),
                       mesh_.data(), GL_STATIC_DRAW);
    uploaded_ = true;
}

void TiledPolygonSprite::recreate() {
    // The old buffer name belongs to the lost context, and in the new one the same number could
    // denote another buffer. It is therefore dropped, not deleted, and the next draw uploads mesh_
    // again.
    vertexBuffer_ = 0;
    uploaded_ = false;
}
