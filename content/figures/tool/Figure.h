#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/Rasterizer.h"
#include "content/figures/tool/Motions.h"
#include "content/figures/tool/Rig.h"
#include "skeleton/SkeletonDescription.h"

namespace content {

/// The pictures of one atlas, by their plain SVG. Equal pictures are therefore stored once.
using AtlasPictures = std::map<std::string, RasterJob>;

/// Builds the skeleton of one drawing: a bone for each part, a slot for each layer, and animations whose
/// keyframes are sampled from cues.
class Figure {
public:
    struct Skin {
        std::string name;
        Words look;
    };

    /// `gameScale` is the scale at which the game shows the skeleton. The skeleton makes up for it, so that a
    /// unit of the drawing is always a point of the board. There must be at least one skin. The pictures that
    /// the skeleton needs are added to `pictures`, which must outlive the figure.
    Figure(Rig rig, float gameScale, std::vector<Skin> skins, AtlasPictures* pictures);

    /// Throws an Error if the name is taken or a cue names a part that the drawing does not have.
    void addAnimation(const std::string& name, float seconds, const std::vector<Cue>& cues);

    const skeleton::SkeletonDescription& getDescription() const { return description_; }

private:
    /// The state of a part at one moment. Its opacity, flash and look include those of the parts around it.
    struct PartState {
        Stance stance;
        Words look;
    };
    using Moment = std::vector<PartState>;

    void addBones(float gameScale);
    Moment evaluate(const std::vector<Cue>& cues, float time) const;
    /// Returns the attachment name that shows the layer in this look, in the layer's own slot or its flash
    /// slot.
    uint16_t findAttachment(uint16_t slot, const Words& look);
    std::string findPicture(const Rig::Layer& layer, Words skinLook, const Words& look);
    void addBoneTimelines(size_t part, const std::vector<float>& times, const std::vector<Moment>& moments,
                          skeleton::AnimationDescription* animation) const;
    void addSlotTimelines(uint16_t slot, const std::vector<float>& times, const std::vector<Moment>& moments,
                          skeleton::AnimationDescription* animation);

    Rig rig_;
    std::vector<Skin> skins_;
    AtlasPictures* pictures_;
    skeleton::SkeletonDescription description_;
    /// The bone that moves each part.
    std::vector<uint16_t> bones_;
    std::map<std::pair<uint16_t, Words>, uint16_t> attachmentsByLook_;
    /// Looks that make no difference to a layer share an attachment. The key has one picture for each skin.
    std::map<std::pair<uint16_t, Words>, uint16_t> attachmentsByPictures_;
};

}  // namespace content
