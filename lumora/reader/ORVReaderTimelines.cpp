/*
 * Converts the stored timelines into the animation manager's objects. readSequences() handles what
 * belongs to a whole sequence, such as callbacks and sounds, and turns each kind into a channel
 * through makeChannel(). readAnimatedProperties() handles what belongs to one node: it groups
 * tracks by sequence and property name, and readKeyframe() fills them. Keyframe values of channels
 * are mostly plain lists whose positions carry the meaning, so the order of their elements is a
 * contract with whoever plays them.
 */
#include "engine/texture/SpriteFrame.h"
#include "lumora/proto/LumoraInfo.pb.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "lumora/timeline/ORVNodePropertyHelper.h"

namespace lumora {
namespace {

using engine::Value;
using engine::ValueVector;

/// Returns a channel with one keyframe per message, or null if there are no messages.
template <typename Messages, typename MakeValue>
engine::RefPtr<ORVSequenceProperty> makeChannel(const Messages& messages, MakeValue makeValue) {
    // The callers pass the null on, so a sequence without such keyframes has no channel instead of
    // an empty one.
    if (messages.empty())
        return nullptr;
    const auto channel = engine::adopt(new ORVSequenceProperty());
    // Keyframes keep the order of the file, as nothing sorts them here. Only time and value are
    // set, so the easing stays at the keyframe's default.
    for (const auto& message : messages) {
        const auto keyframe = engine::adopt(new ORVKeyframe());
        keyframe->setTime(message.time());
        keyframe->setValue(Value(makeValue(message)));
        // The local RefPtr lets go at the end of each pass, so the list has to hold a reference of
        // its own.
        channel->getKeyframes().pushBack(keyframe.get());
    }
    return channel;
}

// The length of the result depends on the type: one number for a rate or period, four for the two
// control points of a Bezier curve, and none otherwise.
ORVKeyframe::EasingOptions readEasingOptions(const LumoraInfo::Easing& easing) {
    const EasingType type = static_cast<EasingType>(easing.type());
    if (takesRateOrPeriod(type))
        return {easing.opt().easing1fopt().param()};
    if (type == EasingType::BezierByTime) {
        const LumoraInfo::Easing4fOpt& points = easing.opt().easing4fopt();
        return {points.x1(), points.y1(), points.x2(), points.y2()};
    }
    return {};
}

}  // namespace

void ORVReader::readSequences() {
    for (const LumoraInfo::Sequences& message : document_->sequences()) {
        const auto sequence = engine::adopt(new ORVSequence());
        sequence->setDuration(message.duration());
        sequence->setName(readCachedString(message.name()));
        sequence->setSequenceId(message.sequenceid());
        // Kept as a number and not resolved here, so a sequence may chain to one that comes later
        // in the file.
        sequence->setChainedSequenceId(message.chainedsequenceid());
        readCallbackKeyframesForSeq(sequence.get(), message);
        readSoundKeyframesForSeq(sequence.get(), message);
        readWiseKeyframesForSeq(sequence.get(), message);
        readShakeKeyframesForSeq(sequence.get(), message);
        readShake2KeyframesForSeq(sequence.get(), message);
        animationManager_->getSequences().pushBack(sequence.get());
    }
    // Set after the loop, when every sequence is already in the manager. The number is passed on
    // without checking that such a sequence exists.
    animationManager_->setAutoPlaySequenceId(document_->autoplaysequenceid());
}

void ORVReader::readCallbackKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message) {
    const auto channel =
        makeChannel(message.callbackkeyframes(), [this](const LumoraInfo::CallbackKeyframe& keyframe) {
            // The name is stored as a number that readCachedString() turns into text, hence the
            // captured reader.
            return ValueVector{Value(readCachedString(keyframe.name())), Value(keyframe.target())};
        });
    sequence->setCallbackChannel(channel.get());
}

void ORVReader::readSoundKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message) {
    const auto channel =
        makeChannel(message.soundkeyframes(), [this](const LumoraInfo::SoundKeyframe& keyframe) {
            // The sound file comes first, followed by its three arguments in stored order.
            return ValueVector{Value(readCachedString(keyframe.soundfile())), Value(keyframe.soundarg1()),
                               Value(keyframe.soundarg2()), Value(keyframe.soundarg3())};
        });
    sequence->setSoundChannel(channel.get());
}

void ORVReader::readWiseKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message) {
    // Needs no reader, because these messages hold their strings directly. Each parameter becomes
    // a nested list of key and value, so the fourth element is a list of pairs.
    const auto channel = makeChannel(message.wisekeyframes(), [](const LumoraInfo::WiseKeyframe& keyframe) {
        ValueVector params;
        for (const LumoraInfo::WiseKeyframeParam& param : keyframe.params())
            params.emplace_back(ValueVector{Value(param.key()), Value(param.value())});
        // The file stores the distance from 100: an offset of 0 gives 100, and -20 gives 80. The
        // sum is formed in 64 bits because overflow of a signed 32-bit addition would be
        // undefined.
        const int64_t volume = int64_t{keyframe.volume_offset()} + 100;
        return ValueVector{Value(keyframe.bnk_file_name()), Value(keyframe.event_name()),
                           Value(keyframe.audio_flag()), Value(std::move(params)),
                           Value(static_cast<int32_t>(volume))};
    });
    sequence->setWiseChannel(channel.get());
}

void ORVReader::readShakeKeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message) {
    const auto channel = makeChannel(message.shakekeyframes(), [](const LumoraInfo::ShakeKeyframe& keyframe) {
        return ValueVector{Value(keyframe.vibratearg1()), Value(keyframe.vibratearg2())};
    });
    sequence->setShakeChannel(channel.get());
}

void ORVReader::readShake2KeyframesForSeq(ORVSequence* sequence, const LumoraInfo::Sequences& message) {
    const auto channel =
        makeChannel(message.shake2keyframes(), [this](const LumoraInfo::Shake2Keyframe& keyframe) {
            // A single string instead of a list, unlike the other channels. The lambda returns it
            // by value, so the keyframe gets a copy of the cached text.
            return readCachedString(keyframe.vibrationsequence());
        });
    sequence->setShake2Channel(channel.get());
}

void ORVReader::readAnimatedProperties(engine::Node* node, const LumoraInfo::Node& message) {
    // Must happen before the early return, or a node without animations would inherit the names of
    // the node read before it.
    if (!animatedProperties_.empty())
        animatedProperties_.clear();
    if (message.animatedproperties().empty())
        return;
    ORVAnimationManager::NodeTracks nodeTracks;
    for (const LumoraInfo::SequencePropertyMap& ofSequence : message.animatedproperties()) {
        // Tracks are keyed by property name within one sequence, so a repeated name replaces the
        // earlier track. A repeated sequence number likewise replaces the earlier group.
        ORVAnimationManager::Tracks tracks;
        for (const LumoraInfo::SequenceProperty& animated : ofSequence.properties()) {
            const auto type = static_cast<ORVNodeProperty::PropertyType>(animated.type());
            const auto track = engine::adopt(new ORVSequenceProperty());
            track->setName(readCachedString(animated.name()));
            track->setType(type);
            for (const LumoraInfo::Keyframe& stored : animated.keyframes()) {
                const engine::RefPtr<ORVKeyframe> keyframe = readKeyframe(type, stored);
                track->getKeyframes().pushBack(keyframe.get());
                // With batching on, the manager also gets each sprite frame keyframe by itself,
                // besides the track that holds it.
                if (batched_ && type == ORVNodeProperty::PropertyType::SpriteFrame)
                    animationManager_->addDisplayFrameKeykframe(keyframe.get());
            }
            // Collects names across all sequences, so a property counts as animated even if just
            // one sequence changes it.
            animatedProperties_.insert(track->getName());
            tracks[track->getName()] = track;
        }
        nodeTracks[ofSequence.sequenceid()] = std::move(tracks);
    }
    // Reached only if the message has animated properties; other nodes are not added to the
    // manager here.
    animationManager_->addNode(node, nodeTracks);
}

// The type comes from the track, since the keyframe message does not say which kind of value it
// holds.
engine::RefPtr<ORVKeyframe> ORVReader::readKeyframe(ORVNodeProperty::PropertyType type,
                                                    const LumoraInfo::Keyframe& message) {
    const auto keyframe = engine::adopt(new ORVKeyframe());
    std::vector<engine::Vec2> points;
    for (const LumoraInfo::Vec2& point : message.equalpoints())
        points.emplace_back(point.x(), point.y());
    keyframe->setEqualPoints(std::move(points));
    keyframe->setTime(message.time());
    keyframe->setEasingType(static_cast<EasingType>(message.easing().type()));
    keyframe->setEasingOpt(readEasingOptions(message.easing()));
    // The image is looked up while loading and stored as the keyframe's object. The generic value
    // below is set as well, for this type as for the others.
    if (type == ORVNodeProperty::PropertyType::SpriteFrame) {
        const LumoraInfo::SpriteFrame& frame = message.value().spriteframe();
        keyframe->setObject(getSpriteFrameByName(readCachedString(frame.framename()),
                                                 readCachedString(frame.spritesheet()), true));
    }
    Value value;
    ORVNodePropertyHelper::assignProtobufToCCValue(this, type, message.value(), &value, false);
    keyframe->setValue(value);
    return keyframe;
}

}  // namespace lumora
