#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/math/Color.h"
#include "engine/render/Vertex.h"
#include "engine/texture/Texture.h"
#include "lumora/bake/BakeExtent.h"
#include "lumora/bake/BakeRecords.h"

/// What one slot of a skeleton shows during one baked animation.
///
/// Each attribute is a list of successive values. Most frames only change the positions, so each frame stores
/// one byte that tells which of the lists move on to their next entry. Frames are numbered from 1 to the
/// number of these bytes; every operation that takes a frame requires a valid number.
///
/// The lists are filled either by a capture or from a file, and do not change afterwards. Any number of nodes
/// may then play the slot, each with playback states of its own.
class OrvSlotBakeModel : public BakeExtent {
public:
    using Positions = std::vector<BAKE_POS_INT>;
    using TexCoords = std::vector<engine::Tex2F>;
    using Indices = std::vector<uint16_t>;

    /// The bits of a frame's change byte.
    enum Change : uint8_t {
        skipsFrame = 1 << 0,  ///< the slot is not drawn in this frame
        changesTexture = 1 << 1,
        changesBlendFunc = 1 << 2,
        changesColor = 1 << 3,
        changesAlpha = 1 << 4,
        changesUvs = 1 << 5,
        changesIndices = 1 << 6,
        changesPositions = 1 << 7,
    };

    OrvSlotBakeModel(std::string slotName, int slotIndex);

    // ---- Playing

    /// Resets the playback state to the start of the animation. The state must not outlive this model.
    void initBKAE_FRAME_PLAY(BKAE_FRAME_PLAY* state) const;
    /// Fills the state's triangles with what the slot shows in `frame`. The vertices belong to the state.
    void getTriangles(int frame, BKAE_FRAME_PLAY* state) const;
    /// Works like the above, with vertices in the caller's `buffer`, which must have room for getVertCount()
    /// vertices and must be the same one until the state is reset. The positions are moved by `offset`. With
    /// `interpolate` and a `fraction` above 0 they lie between those of the previous frame and this one. If
    /// `skin` names a frame, the texture coordinates show that picture.
    void getTriangles(int frame, BKAE_FRAME_PLAY* state, engine::Vec2 offset, float fraction,
                      std::span<engine::Vertex> buffer, bool interpolate, const OrvSkinInfo& skin) const;
    /// Returns the slot's texture, or null if the model was read from a file.
    engine::Texture* getTexture(int frame) const;
    const engine::BlendFunc& getBlendFunc(int frame) const;
    /// Returns true if the slot is not drawn in `frame`.
    bool getFrameSkip(int frame) const { return (frameChangeArr_[size_t(frame) - 1] & skipsFrame) != 0; }
    /// Returns the largest number of vertices that any frame has.
    int getVertCount() const { return vertCount_; }
    /// Returns false for a slot that no frame draws. It has no triangles and no blend function.
    bool slotShoudBeDrawSlot() const { return drawSlot_; }

    // ---- Filling. The appenders add an entry without comparing it with the previous one.

    /// Builds the tables for playing. Call it once, when all lists are complete.
    void initBakeFrameInfos();

    void addPosArray(Positions positions) { posArray_.push_back(std::move(positions)); }
    void addBlendFuncToArray(engine::BlendFunc blend) { blendFuncArray_.push_back(blend); }
    void addColorToArray(engine::Color3B color) { colorArray_.push_back(color); }
    void addAlphaToArray(uint8_t alpha) { alphaArray_.push_back(alpha); }
    void addUvArray(TexCoords texCoords) { uvArray_.push_back(std::move(texCoords)); }
    void addIndicesArray(Indices indices) { indicesArray_.push_back(std::move(indices)); }
    void addFrameChangeToArr(uint8_t changes) { frameChangeArr_.push_back(changes); }

    const std::vector<Positions>& getPosArray() const { return posArray_; }
    const std::vector<engine::BlendFunc>& getBlendFuncArray() const { return blendFuncArray_; }
    const std::vector<engine::Color3B>& getColorArray() const { return colorArray_; }
    const std::vector<uint8_t>& getAlphaArray() const { return alphaArray_; }
    const std::vector<TexCoords>& getUvArray() const { return uvArray_; }
    const std::vector<Indices>& getIndicesArray() const { return indicesArray_; }
    const std::vector<uint8_t>& getFrameChangeArr() const { return frameChangeArr_; }
    const std::vector<engine::RefPtr<engine::Texture>>& getTextureArray() const { return textureArray_; }

    const std::string& getSlotName() const { return slotName_; }
    int getSlotIndex() const { return slotIndex_; }
    const std::string& getSlotTexName() const { return slotTexName_; }
    void setSlotTexName(const std::string& name) { slotTexName_ = name; }

    // ---- Capturing. For each frame, call startBakeOneFrame() and then one of the two operations below it.

    void startBakeOneFrame() { frameChangeArr_.push_back(0); }
    /// Records that the slot is not drawn in this frame.
    void bakeFrameSkip() { frameChangeArr_.back() |= skipsFrame; }
    /// Records what the slot draws in this frame. The texture, the texture coordinates and the indices are
    /// only looked at when `attachmentName` changes. All vertices must have the same colour.
    void bakeFrameInfo(const std::string& attachmentName, const std::string& texName,
                       engine::Texture* texture, engine::BlendFunc blend, const engine::Triangles& triangles);
    /// Ends the capture and builds the tables for playing.
    void finishBake();

    // ---- Other operations

    /// Counts `frame` in the state if the slot is not drawn in it. Ignores frames that do not exist.
    void setFrameSkip(int frame, BKAE_FRAME_PLAY* state) const;
    /// Returns true if the texture coordinates are not those of the frame before.
    bool isUVChange(int frame) const;
    /// Returns true after a capture that has ended.
    bool isBakeFinish() const { return bakeFinish_; }
    /// Adds a texture, which the model retains, like the appenders above.
    void addTextureToArray(engine::Texture* texture) { textureArray_.emplace_back(texture); }
    void setSlotName(const std::string& name) { slotName_ = name; }
    void setSlotIndex(int index) { slotIndex_ = index; }

private:
    const BakeFrameInfo& infoOf(int frame) const { return frameInfos_[size_t(frame) - 1]; }
    /// Writes what differs from the frame that was written last, other than the positions.
    void paint(const BakeFrameInfo& info, const OrvSkinInfo& skin, std::span<engine::Vertex> buffer,
               BKAE_FRAME_PLAY* state) const;
    static void showIndices(const Indices& indices, BKAE_FRAME_PLAY* state);

    void _setTexture(engine::Texture* texture);
    void _setBlendFunc(engine::BlendFunc blend);
    void _setTriangles(const engine::Triangles& triangles);
    /// Appends `value` to one of the lists, unless it equals the last entry, and notes the change.
    template <typename T, typename Equal = std::equal_to<>>
    void record(T value, std::vector<T>* list, Change change, Equal isEqual = {});

    bool drawSlot_ = true;
    bool bakeFinish_ = false;
    int vertCount_ = 0;
    std::vector<BakeFrameInfo> frameInfos_;  ///< one for each frame

    std::string slotName_;
    std::string slotTexName_;
    int slotIndex_;
    std::vector<Positions> posArray_;
    std::vector<engine::BlendFunc> blendFuncArray_;
    std::vector<engine::Color3B> colorArray_;
    std::vector<uint8_t> alphaArray_;
    std::vector<TexCoords> uvArray_;
    std::vector<Indices> indicesArray_;
    std::vector<uint8_t> frameChangeArr_;
    std::vector<engine::RefPtr<engine::Texture>> textureArray_;

    // For capturing: the attachment of the last recorded frame, and whether it was a new one.
    std::string lastAttachmentName_;
    bool attachmentChanged_ = true;
};

/// Returns texture coordinates for showing the picture of `skin` on a slot: one list, which stands for the
/// first of `uvLists`.
std::vector<OrvSlotBakeModel::TexCoords> calUV(const std::vector<OrvSlotBakeModel::TexCoords>& uvLists,
                                               const OrvSkinInfo& skin);
