/*
 * Prepares a system's quads in main memory and draws them with OpenGL in batches. Render sorts the
 * particles, lets the system compute their looks into `tempData_` and generates the geometry. It
 * returns the number of quads, which DrawQuads needs because the buffer may be longer. Sorting has
 * to come before the looks, since it is not given them to reorder. DrawQuads binds neither a
 * program nor a texture, so its caller has to.
 */
#include "engine_ext/oparticle/render/ParticleSystemRenderer.h"

#include <algorithm>
#include <cstdint>

#include "engine/app/Director.h"
#include "engine/render/GLProgram.h"
#include "engine/render/Gl.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "engine_ext/oparticle/OParticleSystem.h"
#include "engine_ext/oparticle/render/ParticleGeometry.h"
#include "engine_ext/oparticle/render/Transform.h"

namespace OPX {
namespace {

// Scales the colours by their alpha, for textures whose pixels are scaled by theirs.
void premultiply(std::vector<engine::Color4B>& colors) {
    for (engine::Color4B& color : colors) {
        const float alpha = static_cast<float>(color.a) / 255;
        color = {engine::toByte(color.r * alpha), engine::toByte(color.g * alpha),
                 engine::toByte(color.b * alpha), color.a};
    }
}

engine::Vec3 eyePosition() {
    const engine::Scene* const scene = engine::Director::getInstance()->getRunningScene();
    return scene ? scene->getDefaultCamera()->getPosition3D() : engine::Vec3();
}

// The number of quads in one draw call.
constexpr size_t maxBatch = 5333;

// Returns the indices of `maxBatch` quads.
const std::vector<uint16_t>& quadIndices() {
    static const std::vector<uint16_t> indices = [] {
        std::vector<uint16_t> result;
        for (size_t vertex = 0; vertex < maxBatch * 4; vertex += 4) {
            // Two triangles that share the edge between corners 1 and 2, both wound the same way.
            // With 5333 quads the highest index is 21331, which fits 16 bits.
            for (const size_t corner : {0, 1, 2, 3, 2, 1})
                result.push_back(static_cast<uint16_t>(vertex + corner));
        }
        return result;
    }();
    return indices;
}

}  // namespace

size_t ParticleSystemRenderer::Render(OParticleSystem& system, std::vector<engine::Quad>& quads) {
    // Sub-emitters may still have to receive particles from this frame.
    OParticleSystem::SyncJobs();
    ParticleSystemParticles& particles = system.GetParticles();
    const size_t count = particles.array_size();
    const bool isVisible = data.m_RenderMode >= RenderBillboard && data.m_RenderMode < RenderNothing;
    if (count == 0 || !isVisible)
        return 0;

    const ParticleSystemReadOnlyState& settings = system.GetReadOnlyState();
    ParticleSystemGeomConstInputData input;
    // Particles that move with the node store positions in its space; the others are in the world
    // already. The scale is left out of the matrix, and `input.scale` carries it to the quads.
    input.world = settings.moveWithTransform ? Transform::GetLocalToWorldMatrixNoScale(&system)
                                             : engine::Mat4::identity;
    Sort(input.world, particles, data.m_SortMode, order_);

    system.UpdateModulesNonIncremental(tempData_);
    if (system._opacityModifyRGB)
        premultiply(tempData_.colors);

    // The particles' sizes include the render scale already.
    const float renderScale = settings.GetRenderScale();
    // A global scale of 3 and a render scale of 2 leave 1.5 for the quads. A render scale of 0
    // gives 0 instead of a division by 0.
    input.scale = settings.globalScale * (renderScale != 0 ? 1 / renderScale : 0);
    input.eye = eyePosition();
    input.vertexInfo = &system._vertexInfo;
    input.useVertexInfo = system._framePartial;
    input.isFrameAnimation = system._uvModule.mode == UVModule::frameNames;
    system.GetNumTiles(input.tilesX, input.tilesY);

    if (quads.size() < count)
        quads.resize(count);
    GenerateParticleGeometry(quads.data(), input, data, particles, tempData_);
    return count;
}

void ParticleSystemRenderer::DrawQuads(const std::vector<engine::Quad>& quads, size_t count) const {
    using engine::GLProgram;
    gl::EnableVertexAttribArray(GLProgram::attributePosition);
    gl::EnableVertexAttribArray(GLProgram::attributeColor);
    gl::EnableVertexAttribArray(GLProgram::attributeTexCoord);
    constexpr GLsizei stride = sizeof(engine::Vertex);
    // 12000 quads take three draws, of 5333, 5333 and 1334.
    for (size_t done = 0; done < count; done += maxBatch) {
        const size_t batch = std::min(count - done, maxBatch);
        // The indices start at 0 in each batch, so the pointers move to its first vertex. They
        // point into `quads`, which must stay in place until the draw call, and no buffer object
        // may be bound, or OpenGL would take them as offsets.
        const engine::Vertex& first = quads[done].topLeft;
        // With two components OpenGL sets z to 0.
        gl::VertexAttribPointer(GLProgram::attributePosition, data.m_Orthographic ? 2 : 3, GL_FLOAT, GL_FALSE,
                                stride, &first.x);
        // Normalized, so bytes from 0 to 255 reach the shader as 0 to 1.
        gl::VertexAttribPointer(GLProgram::attributeColor, 4, GL_UNSIGNED_BYTE, GL_TRUE, stride,
                                &first.color);
        gl::VertexAttribPointer(GLProgram::attributeTexCoord, 2, GL_FLOAT, GL_FALSE, stride, &first.texCoord);
        gl::DrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch * 6), GL_UNSIGNED_SHORT,
                         quadIndices().data());
        engine::Director::getInstance()->getRenderer()->addDrawnBatches(1);
        engine::Director::getInstance()->getRenderer()->addDrawnVertices(batch * 4);
    }
}

}  // namespace OPX
