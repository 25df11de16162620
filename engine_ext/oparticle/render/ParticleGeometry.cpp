/*
 * Builds world-space quads from particles, one for each at the same index.
 * GenerateParticleGeometry picks a corner function by render mode and hands it to writeQuads,
 * which fetches the picture, moves the centre to the world and writes four vertices with one
 * colour. Pictures turns the sheet places into texture coordinates and overwrites one shared
 * picture, so each is used up before the next is fetched. The sizes, colours and sheet places must
 * be in the same order as the particles.
 */
#include "engine_ext/oparticle/render/ParticleGeometry.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/particle/ParticleMath.h"
#include "engine_ext/oparticle/render/Transform.h"

namespace OPX {
namespace {

using engine::Vec2;
using engine::Vec3;
using Picture = OPX_PARTICLEQUAD_VERTEX_INFO;

// The corner functions fill this by position, so the order of the fields must match their return
// statements.
struct Corners {
    Vec3 topLeft;
    Vec3 bottomLeft;
    Vec3 topRight;
    Vec3 bottomRight;
};

// Chooses the picture of each particle.
class Pictures {
public:
    // Animation needs sheet places. Frames come first, and tiles are used just when the quads are
    // plain squares; otherwise the picture from `vertexInfo` stays for the whole system. The
    // references are kept, so what they refer to must outlive this object.
    Pictures(const ParticleSystemGeomConstInputData& input, const std::vector<Picture>& frames,
             const std::vector<float>& sheetIndex)
        : input_(input), frames_(frames), sheetIndex_(sheetIndex), shown_(withShape(*input.vertexInfo)) {
        if (sheetIndex.empty())
            return;
        // The tile count is multiplied in 64 bits and then capped, so that 100000 by 100000 tiles
        // do not overflow an int.
        if (input.isFrameAnimation)
            frameCount_ = static_cast<int>(frames.size());
        else if (!input.useVertexInfo)
            tileCount_ = static_cast<int>(std::min<int64_t>(static_cast<int64_t>(input.tilesX) * input.tilesY,
                                                            std::numeric_limits<int>::max()));
    }

    // Returns the picture of particle i. It is valid until the next call.
    const Picture& at(size_t i) {
        if (frameCount_ > 0)
            shown_ = withShape(frames_[indexAt(i, frameCount_)]);
        else if (tileCount_ > 0)
            shown_ = tile(indexAt(i, tileCount_));
        return shown_;
    }

private:
    Picture withShape(Picture picture) const {
        // The edges are distances from the centre in half sizes, so 1 on all four sides makes the
        // full square.
        if (!input_.useVertexInfo)
            picture.left = picture.right = picture.bottom = picture.top = 1;
        return picture;
    }

    int indexAt(size_t i, int count) const {
        // Rounding can put the first picture of a row just below its number.
        const float tolerance = 0.001f;
        // A place of 0.625 among 32 pictures gives 20.001 and so picture 20.
        return engine::cutToWhole(sheetIndex_[i] * static_cast<float>(count) + tolerance, count - 1);
    }

    Picture tile(int index) const {
        const float width = 1 / static_cast<float>(input_.tilesX);
        const float height = 1 / static_cast<float>(input_.tilesY);
        // Tiles are numbered along the rows from the top: with 8 columns and 4 rows, tile 20 is in
        // row 2 and column 4, at u 0.5 and v 0.5.
        const int row = index / input_.tilesX;
        const float u = width * static_cast<float>(index - row * input_.tilesX);
        const float v = height * static_cast<float>(row);
        Picture picture;
        picture.uvTopLeft = {u, v};
        picture.uvTopRight = {u + width, v};
        picture.uvBottomLeft = {u, v + height};
        picture.uvBottomRight = {u + width, v + height};
        return picture;
    }

    const ParticleSystemGeomConstInputData& input_;
    const std::vector<Picture>& frames_;
    const std::vector<float>& sheetIndex_;
    // Declared after `input_`, because withShape reads that reference while this member is
    // initialized.
    Picture shown_;
    // The number of frames or tiles to choose from. Without any, all particles show the same picture.
    int frameCount_ = 0;
    int tileCount_ = 0;
};

void setVertex(engine::Vertex* vertex, Vec3 place, engine::Color4B color, engine::Tex2F texCoord) {
    vertex->x = place.x;
    vertex->y = place.y;
    vertex->z = place.z;
    vertex->color = color;
    vertex->texCoord = texCoord;
}

// Writes the quads whose corners `cornersOf` returns for a particle's index, centre, half size and picture.
template <typename CornersOf>
void writeQuads(engine::Quad* quads, const ParticleSystemGeomConstInputData& input, Pictures& pictures,
                const ParticleSystemParticles& particles, const ParticleSystemParticlesTempData& tempData,
                CornersOf cornersOf) {
    const size_t count = particles.array_size();
    for (size_t i = 0; i < count; i++) {
        const Picture& picture = pictures.at(i);
        const Vec3 centre = input.world.transformPoint(particles.position[i]);
        const Corners corners = cornersOf(i, centre, tempData.sizes[i] * 0.5f, picture);
        const engine::Color4B color = tempData.colors[i];
        setVertex(&quads[i].topLeft, corners.topLeft, color, picture.uvTopLeft);
        setVertex(&quads[i].bottomLeft, corners.bottomLeft, color, picture.uvBottomLeft);
        setVertex(&quads[i].topRight, corners.topRight, color, picture.uvTopRight);
        setVertex(&quads[i].bottomRight, corners.bottomRight, color, picture.uvBottomRight);
    }
}

// Returns the upright quad whose picture is turned clockwise by `degrees`.
Corners billboard(Vec3 centre, float half, float degrees, const Picture& picture, Vec3 scale) {
    const float turn = engine::degreesToRadians(degrees);
    const float cosine = std::cos(turn) * half, sine = std::sin(turn) * half;
    // At 90 degrees and a scale of 1 the picture's right side points down and its top to the
    // right. The scale works on the world's axes after the turn, so unequal scales slant the quad.
    const Vec2 across(cosine * scale.x, -sine * scale.y);
    const Vec2 up(sine * scale.x, cosine * scale.y);
    const Vec2 left = across * -picture.left, right = across * picture.right;
    const Vec2 top = up * picture.top, bottom = up * -picture.bottom;
    const auto corner = [centre](Vec2 a, Vec2 b) {
        return Vec3(centre.x + a.x + b.x, centre.y + a.y + b.y, centre.z);
    };
    return {corner(left, top), corner(left, bottom), corner(right, top), corner(right, bottom)};
}

// Returns the quad that reaches from a particle back along `trail`. Its width is seen in full from `eye`.
Corners stretched(Vec3 centre, float half, Vec3 trail, const Picture& picture, Vec3 scale, Vec3 eye) {
    // The cross product is at right angles to both the line of sight and the trail. Its z is then
    // dropped, so the width stays in the xy plane.
    const Vec3 sideways = (centre - eye).cross(trail);
    const Vec2 side = Vec2(sideways.x, sideways.y).normalized() * half;
    const Vec3 across = scaled({side.x, side.y, 0}, scale);
    const Vec3 top = across * picture.top, bottom = across * picture.bottom;
    // The left edge of the picture leads.
    const Vec3 head = centre - trail * (0.5f - 0.5f * picture.left);
    // With `left` and `right` at 1 the quad runs from the centre to the end of the trail; a
    // `right` of 0.5 stops at 0.75 of it.
    const Vec3 tail = centre - trail * (0.5f + 0.5f * picture.right);
    return {head + top, head - bottom, tail + top, tail - bottom};
}

// Returns the square that `xSpan` and `ySpan` span, standing on a corner and turned by `degrees`.
Corners spanned(Vec3 centre, float half, float degrees, Vec3 xSpan, Vec3 ySpan, Vec3 scale) {
    // Files are made for this angle, a quarter of pi taken as degrees.
    const float standing = 0.7853982f;
    const float turn = engine::degreesToRadians(degrees + standing);
    const float cosine = std::cos(turn) * half, sine = std::sin(turn) * half;
    // `half` is half a diagonal here: at a half of 1 and a scale of 1, the sides are about 1.41
    // long. The picture's own edges are not used.
    const Vec3 a = scaled(xSpan * cosine + ySpan * sine, scale);
    const Vec3 b = scaled(ySpan * cosine - xSpan * sine, scale);
    return {centre + a, centre - b, centre + b, centre - a};
}

}  // namespace

void GenerateParticleGeometry(engine::Quad* quads, const ParticleSystemGeomConstInputData& input,
                              const ParticleSystemRendererData& renderer,
                              const ParticleSystemParticles& particles,
                              const ParticleSystemParticlesTempData& tempData) {
    Pictures pictures(input, renderer.m_Frames, tempData.sheetIndex);
    const Vec3 scale = input.scale;
    const auto write = [&](auto cornersOf) {
        writeQuads(quads, input, pictures, particles, tempData, cornersOf);
    };
    const auto writeSpanned = [&](Vec3 xSpan, Vec3 ySpan) {
        write([&](size_t i, Vec3 centre, float half, const Picture&) {
            return spanned(centre, half, particles.rotation[i], xSpan, ySpan, scale);
        });
    };

    switch (renderer.m_RenderMode) {
        case RenderBillboard:
            write([&](size_t i, Vec3 centre, float half, const Picture& picture) {
                return billboard(centre, half, particles.rotation[i], picture, scale);
            });
            break;
        case RenderStretch: {
            // The velocities of a flipped system are flipped already. Only the pictures are left to flip.
            const Vec3 size = withoutFlips(scale);
            // Flipping one axis mirrors the picture, while flipping both is a half turn and needs
            // no mirroring. A negative half size then swaps top and bottom.
            const float flip = scale.x * scale.y < 0 ? -1 : 1;
            write([&](size_t i, Vec3 centre, float half, const Picture& picture) {
                const Vec3 velocity =
                    transformDirection(input.world, particles.velocity[i] + particles.animatedVelocity[i]);
                const float speed = velocity.length();
                const float minSpeed = 0.0031622777f;
                // The sum with `half` is the mean of the scaled width and height. Speed 3, a half
                // of 1, a size of 1 on both axes, a velocity scale of 0.5 and a length scale of 2
                // give 1.5 + 4 = 5.5.
                const float length =
                    speed * renderer.m_VelocityScale + half * (size.x + size.y) * renderer.m_LengthScale;
                // Very slow particles get no trail, which avoids a division by a speed near 0.
                const Vec3 trail = speed > minSpeed ? velocity * (length / speed) : Vec3();
                return stretched(centre, half * flip, trail, picture, size, input.eye);
            });
            break;
        }
        case RenderHorizontalBillboard:
            // These spans lie in the xz plane, so the quad is flat like a floor.
            writeSpanned({-1, 0, 0}, {0, 0, 1});
            break;
        case RenderVerticalBillboard:
            writeSpanned({1, 0, 0}, {0, 1, 0});
            break;
        default:
            break;
    }
}

}  // namespace OPX
