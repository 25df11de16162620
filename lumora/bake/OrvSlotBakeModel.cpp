/*
 * Plays one baked slot by turning a frame number into triangles. initBakeFrameInfos() first
 * converts the change bytes into a list index per attribute and frame, so any frame can be looked
 * up directly. getTriangles() then writes the positions on each call, while paint() rewrites
 * texture coordinates, indices and colours only where they differ from what the playback state
 * says was written last. That saving relies on the state and its vertex buffer staying together.
 * calUV() supplies the coordinates when a skin replaces the picture.
 */
#include "lumora/bake/OrvSlotBakeModel.h"

#include <algorithm>
#include <cassert>

using engine::Vec2;

namespace {

using Positions = OrvSlotBakeModel::Positions;
using TexCoords = OrvSlotBakeModel::TexCoords;

// Writes x and y only, so the colours and texture coordinates that paint() left in the buffer
// survive.
void copyPositions(const Positions& positions, Vec2 offset, engine::Vertex* vertex) {
    for (const BAKE_POS_INT position : positions) {
        vertex->x = offset.x + position.x;
        vertex->y = offset.y + position.y;
        ++vertex;
    }
}

void blendPositions(const Positions& from, const Positions& to, float fraction, Vec2 offset,
                    engine::Vertex* vertex) {
    for (size_t i = 0; i < to.size(); ++i) {
        vertex[i].x = offset.x + from[i].x + float(to[i].x - from[i].x) * fraction;
        vertex[i].y = offset.y + from[i].y + float(to[i].y - from[i].y) * fraction;
    }
}

// Stops at the shorter list, because the coordinates for a skin follow the first list and may not
// match the buffer's size.
void copyTexCoords(const TexCoords& texCoords, std::span<engine::Vertex> vertices) {
    const size_t count = std::min(texCoords.size(), vertices.size());
    for (size_t i = 0; i < count; ++i)
        vertices[i].texCoord = texCoords[i];
}

}  // namespace

OrvSlotBakeModel::OrvSlotBakeModel(std::string slotName, int slotIndex)
    : slotName_(std::move(slotName)), slotIndex_(slotIndex) {}

void OrvSlotBakeModel::initBakeFrameInfos() {
    BakeFrameInfo info;
    frameInfos_.clear();
    frameInfos_.reserve(frameChangeArr_.size());
    // `info` is carried from frame to frame, so each entry holds running totals. If the colour bit
    // is set in frames 3 and 5 of 5, the colour indices are 0, 0, 1, 1, 2.
    for (const uint8_t changes : frameChangeArr_) {
        const auto has = [&](Change change) { return (changes & change) != 0; };
        info.blendIndex += has(changesBlendFunc);
        info.colorIndex += has(changesColor);
        info.alphaIndex += has(changesAlpha);
        info.uvIndex += has(changesUvs);
        info.indicesIndex += has(changesIndices);
        info.posIndex += has(changesPositions);
        frameInfos_.push_back(info);
    }
    // The largest count over all frames, so that one buffer of this size fits each of them.
    size_t most = 0;
    for (const Positions& positions : posArray_)
        most = std::max(most, positions.size());
    vertCount_ = static_cast<int>(most);
    drawSlot_ = most > 0;
}

// The state's indices point into this model's lists rather than to a copy. A slot without alpha
// values starts opaque.
void OrvSlotBakeModel::initBKAE_FRAME_PLAY(BKAE_FRAME_PLAY* state) const {
    *state = {};
    state->slotName = slotName_;
    if (!colorArray_.empty())
        state->color = engine::toColor4B(colorArray_[0], alphaArray_.empty() ? 255 : alphaArray_[0]);
    if (!indicesArray_.empty())
        showIndices(indicesArray_[0], state);
}

void OrvSlotBakeModel::getTriangles(int frame, BKAE_FRAME_PLAY* state) const {
    const size_t count = posArray_[size_t(infoOf(frame).posIndex)].size();
    // A new size clears all vertices, colours included, so uvDone is reset to make paint() write
    // everything again.
    if (state->ownVertices.size() != count) {
        state->ownVertices.assign(count, {});
        state->uvDone = false;
    }
    getTriangles(frame, state, {}, 0, state->ownVertices, false, {});
}

void OrvSlotBakeModel::getTriangles(int frame, BKAE_FRAME_PLAY* state, Vec2 offset, float fraction,
                                    std::span<engine::Vertex> buffer, bool interpolate,
                                    const OrvSkinInfo& skin) const {
    const BakeFrameInfo& info = infoOf(frame);
    const Positions& positions = posArray_[size_t(info.posIndex)];
    assert(buffer.size() >= positions.size());
    state->triangles.vertices = buffer.data();
    state->triangles.vertexCount = static_cast<int>(positions.size());

    // A slot that appears in this frame does not come from where it was last seen. Another picture does come
    // from the place of the last one: it is a little distorted on the way, but stays on a figure that moves.
    const bool between = interpolate && fraction != 0 && frame > 1 && !getFrameSkip(frame - 1);
    // Without interpolation this is the same object as `positions`. The same happens if neither
    // frame changed the positions, and a plain copy is then enough. Lists of different sizes have
    // no matching vertices, so the slot jumps to the new positions.
    const Positions& previous = between ? posArray_[size_t(infoOf(frame - 1).posIndex)] : positions;
    if (&previous != &positions && previous.size() == positions.size())
        blendPositions(previous, positions, fraction, offset, buffer.data());
    else
        copyPositions(positions, offset, buffer.data());

    const BakeFrameInfo& written = state->written;
    // The skin is not part of this comparison. A caller who changes it must clear uvDone, or the
    // old texture coordinates remain.
    const bool isPainted = state->uvDone && info.uvIndex == written.uvIndex &&
                           info.indicesIndex == written.indicesIndex &&
                           info.colorIndex == written.colorIndex && info.alphaIndex == written.alphaIndex;
    if (!isPainted)
        paint(info, skin, buffer, state);
}

void OrvSlotBakeModel::paint(const BakeFrameInfo& info, const OrvSkinInfo& skin,
                             std::span<engine::Vertex> buffer, BKAE_FRAME_PLAY* state) const {
    const BakeFrameInfo& written = state->written;
    if (!state->uvDone || info.uvIndex != written.uvIndex) {
        // With a skin, the coordinates are derived from the first list, whichever list this frame
        // uses.
        if (skin.frameName.empty())
            copyTexCoords(uvArray_[info.uvIndex], buffer);
        else
            copyTexCoords(calUV(uvArray_, skin)[0], buffer);
    }
    if (!state->uvDone || info.indicesIndex != written.indicesIndex)
        showIndices(indicesArray_[info.indicesIndex], state);
    // Colour and alpha are stored apart but written as one value, so a change of either rewrites
    // both.
    if (!state->uvDone || info.colorIndex != written.colorIndex || info.alphaIndex != written.alphaIndex) {
        state->color = engine::toColor4B(colorArray_[info.colorIndex], alphaArray_[info.alphaIndex]);
        // Colour all vertices, because a later frame may show more of them.
        for (engine::Vertex& vertex : buffer)
            vertex.color = state->color;
    }
    // Must come after the comparisons above: `written` refers to this very record, and updating it
    // earlier would make every index look unchanged.
    state->written = info;
    state->uvDone = true;
}

void OrvSlotBakeModel::showIndices(const Indices& indices, BKAE_FRAME_PLAY* state) {
    state->triangles.indices = indices.data();
    state->triangles.indexCount = static_cast<int>(indices.size());
}

// The count stops at one less than the number of frames: with 10 frames it never exceeds 9.
void OrvSlotBakeModel::setFrameSkip(int frame, BKAE_FRAME_PLAY* state) const {
    const int frameCount = static_cast<int>(frameChangeArr_.size());
    if (frame >= 1 && frame <= frameCount && getFrameSkip(frame))
        state->skipCount = std::min(state->skipCount + 1, frameCount - 1);
}

// Frame 1 has no predecessor and gives false.
bool OrvSlotBakeModel::isUVChange(int frame) const {
    return frame > 1 && infoOf(frame - 1).uvIndex != infoOf(frame).uvIndex;
}

// Ignores the frame: the first texture stands for the whole animation.
engine::Texture* OrvSlotBakeModel::getTexture(int /*frame*/) const {
    return textureArray_.empty() ? nullptr : textureArray_.front().get();
}

// Requires a slot that is drawn, since the list may be empty otherwise.
const engine::BlendFunc& OrvSlotBakeModel::getBlendFunc(int frame) const {
    return blendFuncArray_[infoOf(frame).blendIndex];
}

std::vector<TexCoords> calUV(const std::vector<TexCoords>& uvLists, const OrvSkinInfo& skin) {
    if (uvLists.empty() || uvLists[0].empty())
        return {{}};
    const Vec2 low = skin.uvMin;
    const Vec2 high = skin.uvMax;
    // Four vertices are taken as a plain rectangle: they get the corners of the picture in this
    // fixed order, whatever their own coordinates were.
    if (uvLists[0].size() == 4)
        return {{{high.x, high.y}, {low.x, high.y}, {low.x, low.y}, {high.x, low.y}}};

    // The slot's coordinates may already lie in the picture, or run from 0 to 1 across it, or count its
    // pixels. Take whatever puts the most of them into the picture.
    const Vec2 scale{skin.regionSize.x / skin.textureSize.x, skin.regionSize.y / skin.textureSize.y};
    // Falls back to 1 so that fromPixels() never divides by zero.
    const Vec2 pixels{skin.regionSize.x > 0 ? skin.regionSize.x : 1,
                      skin.regionSize.y > 0 ? skin.regionSize.y : 1};
    // For a region 64 wide in a texture 256 wide, with uvMin.x at 0.5, a u of 0.5 becomes 0.5 +
    // 0.5 * 0.25 = 0.625. As a pixel, 32 gives the same result.
    const auto scaled = [&](engine::Tex2F uv) {
        return engine::Tex2F{low.x + uv.u * scale.x, low.y + uv.v * scale.y};
    };
    const auto fromPixels = [&](engine::Tex2F uv) { return scaled({uv.u / pixels.x, uv.v / pixels.y}); };
    const auto isInside = [&](engine::Tex2F uv) {
        constexpr float tolerance = 0.001f;
        return uv.u >= low.x - tolerance && uv.u <= high.x + tolerance &&  //
               uv.v >= low.y - tolerance && uv.v <= high.y + tolerance;
    };
    int keptInside = 0;
    int scaledInside = 0;
    int pixelsInside = 0;
    for (const engine::Tex2F uv : uvLists[0]) {
        keptInside += isInside(uv);
        scaledInside += isInside(scaled(uv));
        // Only coordinates above 1 count as pixels. Smaller ones, read as pixels, would fall next
        // to the picture's lower corner and nearly always seem to fit.
        pixelsInside += (uv.u > 1 || uv.v > 1) && isInside(fromPixels(uv));
    }

    TexCoords result = uvLists[0];
    // Pixels win a tie if at least one vertex speaks for them. Between the other two, a tie leaves
    // the coordinates as they are, and so does a list of which nothing fits.
    if (pixelsInside > 0 && pixelsInside >= keptInside && pixelsInside >= scaledInside)
        std::transform(result.begin(), result.end(), result.begin(), fromPixels);
    else if (keptInside < scaledInside)
        std::transform(result.begin(), result.end(), result.begin(), scaled);
    return {result};
}
