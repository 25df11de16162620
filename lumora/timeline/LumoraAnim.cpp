/*
 * Loads a one-node animation file and turns its keyframes into an action that can run on any node,
 * with the motion path fitted to a chosen start and end. init() reads the file through a temporary
 * manager, collects the keyframes of one node in propKeyframes_, padded to the full duration, and
 * takes the default start and end from the position list. getAction() then builds the steps of
 * each property and sends position segments after the first through makePathStep(). New start and
 * end positions affect only actions built after they are set.
 */
#include "lumora/timeline/LumoraAnim.h"

#include <cmath>

#include "engine/actions/ActionCompound.h"
#include "engine/actions/ActionTransform.h"
#include "engine/base/Log.h"
#include "lumora/actions/AnimFileAction.h"
#include "lumora/actions/BezierEqualPointsAction.h"
#include "lumora/loaders/NodeLoaderLibrary.h"
#include "lumora/reader/ORVReader.h"
#include "lumora/timeline/KeyframeValues.h"

namespace lumora {
namespace {

using engine::FiniteTimeAction;
using engine::RefPtr;
using engine::RefVector;
using engine::Vec2;

/// Keyframe times that differ by less than this many seconds are treated as equal.
constexpr float timeTolerance = 0.000001f;

/// Converts a value to a point, truncating the coordinates because animation files store whole numbers.
Vec2 _valueToVec2(const engine::Value& value) {
    // The fraction is dropped towards zero, so 12.7 becomes 12 and -3.9 becomes -3.
    const Vec2 point = pointOf(value);
    return {std::trunc(point.x), std::trunc(point.y)};
}

RefPtr<ORVKeyframe> _createOrvKeyframe(const engine::Value& value, float time) {
    const auto keyframe = engine::adopt(new ORVKeyframe());
    keyframe->setValue(value);
    keyframe->setTime(time);
    keyframe->setEasingType(EasingType::Linear);
    return keyframe;
}

/// Returns `point` after applying the scale, rotation and translation that map the file's first and last
/// points to `start` and `end`.
Vec2 _getControlPoint(Vec2 fileFirst, Vec2 fileLast, Vec2 point, Vec2 start, Vec2 end) {
    const Vec2 fileWay = fileLast - fileFirst;
    const Vec2 way = end - start;
    // A file path that ends where it starts has no length or direction to compare with, and the
    // scale would divide by zero, so every point becomes `start`.
    if (fileWay == Vec2())
        return start;
    const float scale = way.length() / fileWay.length();
    // For a file way from (0, 0) to (100, 0), `start` (10, 10) and `end` (210, 10), the scale is 2
    // and the turn 0, so the point (50, 20) becomes (110, 50).
    return start + ((point - fileFirst) * scale).rotated(way.angle() - fileWay.angle());
}

/// Returns the file's animation manager, or an empty manager if the file cannot be read. The file's nodes
/// stay alive only until the release pool is drained.
RefPtr<ORVAnimationManager> _loadAnimFile(const std::string& path) {
    ORVReader* const reader = ORVReader::create(NodeLoaderLibrary::newDefaultNodeLoaderLibrary());
    const std::string file = ORVReader::deletePathExtension(path) + ".orvanim";
    const bool isRead = reader->readNodeGraphFromFile(file.c_str());
    ENGINE_ASSERT(isRead);
    // If the assert does not stop the program, the empty manager makes init() log the failure and
    // return false.
    if (!isRead)
        return engine::adopt(new ORVAnimationManager());
    ORVAnimationManager* const player = reader->getAnimationManager();
    const RefVector<engine::Node> nodes = player->getAnimatedNodes();
    ENGINE_ASSERT(player->getSequences().size() == 1);
    ENGINE_ASSERT(nodes.size() == 1);
    ENGINE_ASSERT(nodes.empty() || player->getTracks(nodes.front()).size() == 1);
    return player;
}

}  // namespace

LumoraAnim* LumoraAnim::createFromAnimFile(const std::string& path) {
    return engine::create<LumoraAnim>(path);
}

bool LumoraAnim::init(const std::string& path) {
    const RefPtr<ORVAnimationManager> player = _loadAnimFile(path);
    const RefVector<engine::Node> nodes = player->getAnimatedNodes();
    // The order matters, because front() needs a non-empty list. `nodes` retains the node, so
    // getTracks() can still find it.
    if (player->getSequences().empty() || nodes.empty() || player->getTracks(nodes.front()).empty()) {
        engine::log("Animation file %s has nothing to play", path.c_str());
        return false;
    }
    const ORVAnimationManager::NodeTracks& tracks = player->getTracks(nodes.front());
    if (player->getSequences().size() > 1 || nodes.size() > 1 || tracks.size() > 1)
        engine::log("Animation file %s has more than one sequence or node; the first plays", path.c_str());
    // Must be set before _initPropKeyframes(), which extends the keyframes up to duration_.
    duration_ = player->getSequences().front()->getDuration();
    _initPropKeyframes(*player, nodes.front(), tracks.begin()->second);

    ENGINE_ASSERT(!getPath().empty());
    // A file without a position track can still play its other properties, so it counts as loaded.
    if (getPath().empty()) {
        engine::log("Animation file %s has no path", path.c_str());
        return true;
    }
    // Unless the two points coincide, these defaults leave the path as it is in the file: the
    // scale is 1 and the turn 0.
    startPosition_ = _valueToVec2(getPath().front()->getValue());
    endPosition_ = _valueToVec2(getPath().back()->getValue());
    return true;
}

void LumoraAnim::_initPropKeyframes(ORVAnimationManager& player, engine::Node* node,
                                    const ORVAnimationManager::Tracks& tracks) {
    for (const auto& [name, track] : tracks) {
        const RefVector<ORVKeyframe>& stored = track->getKeyframes();
        if (name == "displayFrame" || stored.empty())
            continue;
        PropKeyframes keyframes;
        // If the first keyframe is at time 0, the base value goes in front of it, also at time 0.
        // The first segment then takes practically no time, so getAction() can use it to put the
        // node at the start position at once.
        if (stored.front()->getTime() < timeTolerance)
            keyframes.pushBack(_createOrvKeyframe(player.getBaseValue(node, name), 0).get());
        for (ORVKeyframe* const keyframe : stored)
            keyframes.pushBack(keyframe);
        // Holds the last value until the sequence ends. With a duration of 2 s and keyframes at 0,
        // 0.5 and 1.5 s, the list becomes 0, 0, 0.5, 1.5 and 2 s, which makes four segments.
        if (std::abs(stored.back()->getTime() - duration_) > timeTolerance)
            keyframes.pushBack(_createOrvKeyframe(stored.back()->getValue(), duration_).get());
        propKeyframes_[name] = keyframes;
    }
}

const LumoraAnim::PropKeyframes& LumoraAnim::getPath() const {
    static const PropKeyframes none;
    const auto found = propKeyframes_.find("position");
    return found == propKeyframes_.end() ? none : found->second;
}

FiniteTimeAction* LumoraAnim::getAction(bool orientToPath) const {
    // This manager holds no scene data. It only builds steps and easings, and is released when the
    // function returns.
    const auto player = engine::adopt(new ORVAnimationManager());
    std::map<std::string, AnimFileAction::Steps> tracks;
    for (const auto& [name, keyframes] : propKeyframes_) {
        AnimFileAction::Steps steps;
        for (size_t i = 0; i + 1 < keyframes.size(); ++i) {
            ORVKeyframe* const from = keyframes.at(i);
            ORVKeyframe* const to = keyframes.at(i + 1);
            const float duration = to->getTime() - from->getTime();
            FiniteTimeAction* step = nullptr;
            if (name == "scale") {
                const Vec2 scale = _valueToVec2(to->getValue());
                step = engine::ScaleTo::create(duration, scale.x, scale.y);
            } else if (name == "position") {
                // Segment 0 goes to the start position that the caller set, not to a point from
                // the file.
                step = i == 0 ? engine::MoveTo::create(duration, startPosition_)
                              : makePathStep(*from, *to, orientToPath);
            } else {
                // No node is passed, since the animation is not bound to one.
                step = player->getAction(from, to, name, nullptr);
            }
            // The keyframe that a segment starts from decides its easing.
            if (step)
                steps.pushBack(player->getEaseAction(step, from->getEasingType(), from->getEasingOpt()));
        }
        if (!steps.empty())
            tracks[name] = steps;
    }
    // An empty delay instead of null gives the caller an action to run even if no property has a
    // step.
    if (tracks.empty())
        return engine::DelayTime::create(0);
    return AnimFileAction::create(tracks);
}

// Called only for segments of the position track, so getPath() is not empty here.
FiniteTimeAction* LumoraAnim::makePathStep(const ORVKeyframe& from, const ORVKeyframe& to,
                                           bool orientToPath) const {
    const Vec2 fileFirst = _valueToVec2(getPath().front()->getValue());
    const Vec2 fileLast = _valueToVec2(getPath().back()->getValue());
    const auto mapped = [&](Vec2 point) {
        return _getControlPoint(fileFirst, fileLast, point, startPosition_, endPosition_);
    };
    const float duration = to.getTime() - from.getTime();
    // Without stored curve points the segment is a straight move, and `orientToPath` has no
    // effect.
    if (from.getEqualPoints().empty())
        return engine::MoveTo::create(duration, mapped(_valueToVec2(to.getValue())));
    std::vector<Vec2> points;
    // Curve points keep their fractions, unlike the keyframe values that pass through
    // _valueToVec2().
    for (const Vec2 point : from.getEqualPoints())
        points.push_back(mapped(point));
    return BezierEqualPointsAction::create(duration, std::move(points), orientToPath);
}

}  // namespace lumora
