/*
 * Turns a drawing of parts and layers into a skeleton whose movements are stored as few keyframes.
 * The constructor lays out the bones, skins and slots, which later calls address by index. For an
 * animation, the cues are evaluated at evenly spaced moments, and each bone and slot then takes
 * its own values from these moments and drops the samples that a straight line can replace.
 * Pictures are drawn when a slot first needs a look and are collected in the caller's map, so that
 * map is complete only after the last animation has been added.
 */
#include "content/figures/tool/Figure.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/Strings.h"

namespace content {

namespace {

using engine::Vec2;
using skeleton::Channel;
using skeleton::ValueKey;

constexpr float samplesPerSecond = 60;
/// How far the keyframes may stray from the samples: in points or degrees, and as a scale or an opacity.
constexpr float lengthTolerance = 0.08f;
constexpr float factorTolerance = 0.002f;

// Each layer has two slots. The second one shows the same picture as light while the part flashes.
constexpr int slotsPerLayer = 2;

// Slots 2n and 2n + 1 belong to layer n, so slot 5 is the flash slot of layer 2. The constructor
// has to add the slots in this order, because the layer is found again by dividing the slot's
// index.
bool isFlashSlot(uint16_t slot) {
    return slot % slotsPerLayer == 1;
}

/// Converts from the drawing, where y runs down, to the skeleton.
Vec2 flipped(Vec2 point) {
    return {point.x, -point.y};
}

// Compares the values and ignores the time. A tolerance of 0 asks for equal values.
bool isNear(const ValueKey& a, const ValueKey& b, float tolerance) {
    return std::equal(std::begin(a.values), std::end(a.values), std::begin(b.values),
                      [&](float x, float y) { return std::abs(x - y) <= tolerance; });
}

/// Returns whether the samples between `first` and `last` lie on the straight line between those two.
bool isStraight(const std::vector<ValueKey>& samples, size_t first, size_t last, float tolerance) {
    const ValueKey &from = samples[first], &to = samples[last];
    // The point on the line is found by index, not by time, which relies on evenly spaced samples.
    // Between samples 10 and 14, sample 11 is compared with the value a quarter of the way along.
    // Neighbours have nothing between them and count as straight.
    for (size_t i = first + 1; i < last; ++i) {
        ValueKey onLine;
        for (size_t v = 0; v < std::size(onLine.values); ++v)
            onLine.values[v] =
                std::lerp(from.values[v], to.values[v], float(i - first) / float(last - first));
        if (!isNear(onLine, samples[i], tolerance))
            return false;
    }
    return true;
}

/// Adds a timeline with as few of the samples as are needed, and none if they all equal `rest`.
void addTimeline(Channel channel, uint16_t target, const std::vector<ValueKey>& samples, const ValueKey& rest,
                 skeleton::AnimationDescription* animation) {
    const float tolerance =
        channel == Channel::Scale || channel == Channel::Color ? factorTolerance : lengthTolerance;
    // This comparison is exact, so even a movement smaller than the tolerance gets a timeline. It
    // also returns for an empty list, which has no front() to start from.
    if (std::all_of(samples.begin(), samples.end(),
                    [&](const ValueKey& key) { return isNear(key, rest, 0); }))
        return;
    std::vector<ValueKey> keys{samples.front()};
    // Each line is stretched as far as it fits. Sample i is kept when the line from the last kept
    // sample could not reach i + 1; that it reaches i was established one step earlier. Rotations
    // of 0, 1, 2, 3, 2, 1 keep 0, 3 and the final 1. The last sample is kept in any case, so that
    // the timeline spans the whole animation.
    for (size_t kept = 0, i = 1; i < samples.size(); ++i) {
        if (i + 1 == samples.size() || !isStraight(samples, kept, i + 1, tolerance)) {
            keys.push_back(samples[i]);
            kept = i;
        }
    }
    animation->values.push_back({channel, target, std::move(keys)});
}

ValueKey makeKey(float time, float a, float b = 0, float c = 0, float d = 0) {
    return {time, {a, b, c, d}, {}};
}

}  // namespace

Figure::Figure(Rig rig, float gameScale, std::vector<Skin> skins, AtlasPictures* pictures)
    : rig_(std::move(rig)), skins_(std::move(skins)), pictures_(pictures) {
    // The slots below look up their bones in bones_, and findAttachment() fills the skins'
    // entries, so both must exist before the loop over the layers.
    addBones(gameScale);
    for (const Skin& skin : skins_)
        description_.skins.push_back({skin.name, {}});
    const Moment rest = evaluate({}, 0);
    for (const Rig::Layer& layer : rig_.getLayers()) {
        for (int i = 0; i < slotsPerLayer; ++i) {
            const auto index = uint16_t(description_.slots.size());
            skeleton::SlotDescription slot;
            slot.name = engine::format("%s %d", rig_.getParts()[layer.part].name.c_str(), index);
            slot.bone = bones_[layer.part];
            if (isFlashSlot(index) || rig_.getParts()[layer.part].isAdditive)
                slot.blend = skeleton::BlendMode::Additive;
            // The setup pose has no flash, so flash slots get no attachment here. Neither do parts
            // that are hidden at rest. addSlotTimelines() compares its first sample with this
            // choice.
            if (!isFlashSlot(index) && rest[layer.part].stance.opacity > 0)
                slot.attachment = findAttachment(index, {});
            description_.slots.push_back(std::move(slot));
        }
    }
}

void Figure::addBones(float gameScale) {
    const auto addBone = [&](const std::string& name, uint16_t parent, const skeleton::BoneTransform& setup) {
        const auto index = uint16_t(description_.bones.size());
        description_.bones.push_back({engine::format("%s %d", name.c_str(), index), parent, setup});
        return index;
    };
    // The root undoes the game's scale: if the game shows the skeleton at 0.5, the root enlarges
    // it by 2.
    const uint16_t root = addBone("root", skeleton::none, {{}, 0, {1 / gameScale, 1 / gameScale}, {}});
    for (const Rig::Part& part : rig_.getParts()) {
        const bool isRoot = part.parent == Rig::noParent;
        uint16_t parent = isRoot ? root : bones_[part.parent];
        // A part's place is given from the origin of the part around it, but that part's bone sits
        // at its pivot. With an outer pivot of (10, 20), a part at (15, 30) starts at (5, 10) from
        // the outer bone. If its own pivot is (2, 3), its bone goes to (7, 13), before y is
        // flipped.
        Vec2 origin = Vec2(part.at.x, part.at.y) - (isRoot ? Vec2() : rig_.getParts()[part.parent].pivot);
        // A part moves along its own axes, so one that is turned or scaled needs a second bone to hold it.
        if (part.at.angle != 0 || part.at.scaleX != 1 || part.at.scaleY != 1) {
            parent = addBone("place", parent,
                             {flipped(origin), part.at.angle, {part.at.scaleX, part.at.scaleY}, {}});
            origin = {};
        }
        // Only the bone at the pivot is recorded, so bones_ is indexed by part even where "place"
        // bones make the skeleton's own list longer. Outer parts must come before the parts in
        // them, since their entries are read above.
        bones_.push_back(addBone(part.name, parent, {flipped(origin + part.pivot), 0, {1, 1}, {}}));
    }
}

// Works through the parts in order, so the state of an outer part must already be there when an
// inner one copies it. Only opacity, flash and look are copied, because movement is passed on by
// the bones.
Figure::Moment Figure::evaluate(const std::vector<Cue>& cues, float time) const {
    Moment moment;
    for (const Rig::Part& part : rig_.getParts()) {
        PartState state;
        if (part.parent != Rig::noParent) {
            const PartState& outer = moment[part.parent];
            state.stance.opacity = outer.stance.opacity;
            state.stance.flash = outer.stance.flash;
            state.look = outer.look;
        }
        bool isMoving = false;
        std::optional<bool> isShown;
        for (const Cue& cue : cues) {
            if (cue.part != part.name)
                continue;
            // A move is applied even outside its active time, and apply() works out the effect
            // from the time. Being active matters only for whether the part is shown.
            if (cue.kind == Cue::Kind::Move)
                cue.apply(time, &state.stance);
            if (!cue.isActive(time))
                continue;
            if (cue.kind == Cue::Kind::Move)
                isMoving = true;
            else if (cue.kind == Cue::Kind::Look)
                state.look.push_back(cue.look);
            else
                isShown = cue.kind == Cue::Kind::Show;
        }
        // The last active cue that shows or hides the part decides. Without one, a hidden part
        // still appears while a move is active.
        if (!isShown.value_or(isMoving || !part.isHidden))
            state.stance.opacity = 0;
        moment.push_back(std::move(state));
    }
    return moment;
}

std::string Figure::findPicture(const Rig::Layer& layer, Words skinLook, const Words& look) {
    skinLook.insert(skinLook.end(), look.begin(), look.end());
    const std::string svg = rig_.draw(layer, skinLook);
    // A name that depends only on the picture lets the rasterizer recognise its earlier work.
    const std::string name = engine::format("%016zx", std::hash<std::string>()(svg));
    // A picture that is already in the atlas keeps its first job, even if another figure added it.
    pictures_->try_emplace(svg, RasterJob{svg, rig_.getCanvasWidth(), name});
    return name;
}

// Looks are found in two steps. A look that this slot has had before is answered without drawing.
// Otherwise the layer is drawn for each skin, and if the resulting pictures are known for this
// slot, their attachment is used again.
uint16_t Figure::findAttachment(uint16_t slot, const Words& look) {
    if (const auto known = attachmentsByLook_.find({slot, look}); known != attachmentsByLook_.end())
        return known->second;
    const Rig::Layer& layer = rig_.getLayers()[slot / slotsPerLayer];
    Words pictures;
    for (const Skin& skin : skins_)
        pictures.push_back(findPicture(layer, skin.look, look));
    const auto name = uint16_t(description_.attachmentNames.size());
    const auto [entry, isNew] = attachmentsByPictures_.try_emplace({slot, pictures}, name);
    if (isNew) {
        description_.attachmentNames.push_back({slot, std::to_string(name)});
        // Each skin gets an attachment under the same number, so the keys of an animation hold for
        // whichever skin is worn.
        for (size_t skin = 0; skin < skins_.size(); ++skin) {
            skeleton::AttachmentDescription& attachment = description_.skins[skin].attachments.emplace_back();
            attachment.name = name;
            attachment.picture = pictures[skin];
            // The bone sits at the part's pivot, so the picture is moved back by it: a pivot of
            // (4, 10) gives (-4, 10) with y pointing up.
            attachment.place.position = flipped(Vec2() - rig_.getParts()[layer.part].pivot);
            attachment.place.scale = {1 / Rig::pixelsPerUnit, 1 / Rig::pixelsPerUnit};
        }
    }
    return attachmentsByLook_[{slot, look}] = entry->second;
}

void Figure::addAnimation(const std::string& name, float seconds, const std::vector<Cue>& cues) {
    const auto& parts = rig_.getParts();
    // All checks come before the first change, so a rejected animation leaves the description as
    // it was.
    for (const Cue& cue : cues) {
        const auto isMeant = [&](const Rig::Part& part) { return part.name == cue.part; };
        if (!cue.isOptional && std::none_of(parts.begin(), parts.end(), isMeant))
            throw Error("there is no part \"" + cue.part + "\"");
    }
    for (const skeleton::AnimationDescription& other : description_.animations) {
        if (other.name == name)
            throw Error("there is an animation \"" + name + "\" already");
    }

    // Half a second gives 30 steps and 31 samples. At least one step is needed, since the step
    // count is a divisor below.
    const int steps = std::max(1, int(std::lround(seconds * samplesPerSecond)));
    std::vector<float> times;
    std::vector<Moment> moments;
    for (int step = 0; step <= steps; ++step) {
        times.push_back(std::lerp(0.0f, seconds, float(step) / float(steps)));
        moments.push_back(evaluate(cues, times.back()));
    }
    skeleton::AnimationDescription animation;
    animation.name = name;
    animation.duration = seconds;
    for (size_t part = 0; part < parts.size(); ++part)
        addBoneTimelines(part, times, moments, &animation);
    for (size_t slot = 0; slot < description_.slots.size(); ++slot)
        addSlotTimelines(uint16_t(slot), times, moments, &animation);
    description_.animations.push_back(std::move(animation));
}

void Figure::addBoneTimelines(size_t part, const std::vector<float>& times,
                              const std::vector<Moment>& moments,
                              skeleton::AnimationDescription* animation) const {
    // The default stance yields the rest value of each channel, so a part that no cue moves adds
    // no timelines.
    const auto add = [&](Channel channel, ValueKey (*toKey)(float, const Stance&)) {
        std::vector<ValueKey> samples;
        for (size_t i = 0; i < times.size(); ++i)
            samples.push_back(toKey(times[i], moments[i][part].stance));
        addTimeline(channel, bones_[part], samples, toKey(0, {}), animation);
    };
    add(Channel::Position, [](float time, const Stance& s) { return makeKey(time, s.x, -s.y); });
    add(Channel::Rotation, [](float time, const Stance& s) { return makeKey(time, s.turn); });
    add(Channel::Scale, [](float time, const Stance& s) { return makeKey(time, s.width, s.height); });
    add(Channel::Shear, [](float time, const Stance& s) { return makeKey(time, 0, s.lean); });
}

void Figure::addSlotTimelines(uint16_t slot, const std::vector<float>& times,
                              const std::vector<Moment>& moments, skeleton::AnimationDescription* animation) {
    const int part = rig_.getLayers()[slot / slotsPerLayer].part;
    skeleton::AttachmentTimeline attachments{slot, {}};
    // Starting from the setup attachment, a key is written only where the attachment changes,
    // possibly at time 0.
    uint16_t current = description_.slots[slot].attachment;
    std::vector<ValueKey> colors;
    bool isEverTranslucent = false;
    for (size_t i = 0; i < times.size(); ++i) {
        const PartState& state = moments[i][part];
        const float opacity =
            std::clamp(state.stance.opacity * (isFlashSlot(slot) ? state.stance.flash : 1), 0.0f, 1.0f);
        // An invisible slot gets no attachment at all, and looks that are never seen are not drawn
        // into the atlas.
        const uint16_t attachment = opacity > 0 ? findAttachment(slot, state.look) : skeleton::none;
        if (attachment != current)
            attachments.keys.push_back({times[i], attachment});
        current = attachment;
        isEverTranslucent = isEverTranslucent || (opacity > 0 && opacity < 1);
        colors.push_back(makeKey(times[i], 1, 1, 1, opacity));
    }
    // Opacities of just 0 and 1 are fully expressed by the attachment keys, so colors are needed
    // only if a value in between occurs, such as opacity 0.5 times flash 0.4.
    if (isEverTranslucent)
        addTimeline(Channel::Color, slot, colors, makeKey(0, 1, 1, 1, 1), animation);
    if (!attachments.keys.empty())
        animation->attachments.push_back(std::move(attachments));
}

}  // namespace content
