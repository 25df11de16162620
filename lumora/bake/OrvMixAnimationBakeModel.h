#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/texture/Texture.h"
#include "lumora/bake/OrvAnimationBakeModel.h"

/// A cross-fade: it leads from what a node shows into the first frame of another animation of the same file.
/// The node plays it like an animation, and then continues with getNextAnimation().
class OrvMixAnimationBakeModel : public OrvAnimationBakeModel {
public:
    /// Returns true if both animations exist and have the same slots and attach bones.
    static bool animationCanbeMix(const std::string& first, const std::string& second,
                                  const std::string& fileName);

    /// Sets the cross-fade up, which must be new. `frame` and `playStates`, by slot index, tell what the node
    /// shows of the animation `from`. `offset` is added to the attach bones and fades away. Returns false if
    /// one of the animations is null or if they cannot be blended; the model is then useless.
    bool setMixInfo(int frame, float mixSeconds, const std::map<int, BKAE_FRAME_PLAY>& playStates,
                    OrvAnimationBakeModel* next, const OrvAnimationBakeModel* from, engine::Vec2 offset);

    /// Returns the number of slots of the next animation.
    int getSlotCount() const override;
    bool isMixAnimation() const override { return true; }
    OrvAnimationBakeModel* getNextAnimation() const { return nextAnimation_.get(); }
    using OrvAnimationBakeModel::getABakeModePoint;
    /// Returns how far an attach bone has moved. `frame` counts from 0 to getTotalBakeFrame().
    engine::Vec2 getABakeModePoint(const std::string& name, int frame) const override;

    /// Returns the slots of the next animation, from back to front. The operations below accept only those
    /// that it draws (slotShoudBeDrawSlot()). A `position` runs from 0 to getTotalBakeFrame().
    const std::vector<int>& getMixBakeFrameArrAllKey() const;
    engine::Texture* getTexture(int key) const;
    const engine::BlendFunc& getBlendFunc(int key) const;
    /// Returns the baked colour of the slot at `position`.
    engine::Color4B getColor(int key, float position) const;
    /// Returns how much of the slot shows at `position`, from 0 to 1. It fades in or out if only one of the
    /// two animations shows it.
    float getVisibility(int key, float position) const;
    /// Returns the state from which getTriangles() takes the texture coordinates.
    BKAE_FRAME_PLAY* getPlayState(int key) { return &mixBakeFrames_.at(key).next; }
    /// Returns the slot's triangles at `position`, moved by `offset` and in this colour. If `skin` names a
    /// frame, the texture coordinates show that picture. The vertices belong to the model and are valid until
    /// the next call for this slot.
    const engine::Triangles& getTriangles(int key, float position, engine::Color4B color,
                                          engine::Vec2 offset = {}, const OrvSkinInfo& skin = {});

private:
    struct MixBakeFrame {
        engine::RefPtr<engine::Texture> texture;
        engine::BlendFunc blendFunc;
        std::vector<engine::Vertex> from;  ///< what the node showed when the cross-fade began
        BKAE_FRAME_PLAY next;              ///< the next animation's first frame
        std::vector<engine::Vertex> mixed;
        engine::Triangles triangles;  ///< of `mixed`
        // The baked colours of both frames, and how much of the slot they show: 0 or 1.
        engine::Color4B fromColor;
        engine::Color4B toColor;
        float fromVisibility = 1;
        float toVisibility = 1;
    };
    /// The places of an attach bone at the start and at the end of the cross-fade.
    struct link_Bone_Point {
        engine::Vec2 nextPoint;
        engine::Vec2 fromPoint;
    };

    /// Adds a slot that the node shows like this, or hides. Returns false if its triangles do not match.
    bool addSlot(int key, const BKAE_FRAME_PLAY& shown, bool isHidden);
    /// Returns how much of the next animation shows at `position`: 0 to 1.
    float progressAt(float position) const;

    engine::RefPtr<OrvAnimationBakeModel> nextAnimation_;
    std::map<int, MixBakeFrame> mixBakeFrames_;
    std::map<std::string, link_Bone_Point> linkBonePoints_;
    engine::Vec2 mixOffset_;
};
