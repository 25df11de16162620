/*
 * Plays one baked animation at a time, advances it by a clock and tells a listener and an event
 * callback what happens. start() gives a model fresh slots and a reset playhead; playAnimation(),
 * setBakeFrame() and the end of a cross-fade go through it, while playMixAnimation() keeps the
 * slots. updateSelfFunc() moves the playhead, reports the events it passed and deals with the end.
 * Callbacks may stop or replace the animation or release the node, so references are held and the
 * state is checked again after them.
 */
#include "lumora/bake/OrvBakeNode.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/app/Director.h"
#include "engine/app/MainThread.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/math/WholeNumber.h"
#include "engine/schedule/Scheduler.h"
#include "engine/texture/TextureCache.h"
#include "lumora/bake/BakeBlend.h"
#include "lumora/bake/OrvMixAnimationBakeModel.h"
#include "lumora/bake/OrvSpineBakeManage.h"

using engine::RefPtr;
using engine::Texture;
using engine::Vec2;

namespace {

constexpr float framesPerSecond = 15;

/// The key of the timer by which a node updates itself.
constexpr const char* ownUpdate = "OrvBakeNode::update";

/// Keeps an object until the end of the frame. Draw commands that are queued already may refer to it.
void keepThisFrame(engine::RefCounted* object) {
    if (!object)
        return;
    object->retain();
    object->autorelease();
}

void removeFromCache(Texture* texture) {
    if (!texture)
        return;
    keepThisFrame(texture);
    engine::Director::getInstance()->getTextureCache()->removeTexture(texture);
}

}  // namespace

OrvBakeNode* OrvBakeNode::create() {
    return engine::create<OrvBakeNode>();
}

OrvBakeNode* OrvBakeNode::create(const std::string& fileName) {
    return engine::createWith<OrvBakeNode>(&OrvBakeNode::initWithFile, fileName);
}

bool OrvBakeNode::initWithFile(const std::string& fileName) {
    if (!init())
        return false;
    fileName_ = fileName;
    file_ = OrvSpineBakeManage::getInstance()->findFile(fileName);
    startAutoDraw();
    return true;
}

OrvBakeNode::~OrvBakeNode() {
    start(nullptr);
}

// ---- The file

void OrvBakeNode::setBakeDataFile(const std::string& path) {
    bakeDataFile_ = path;
    file_ = nullptr;
    fileName_ = engine::lastPathComponent(path);
    if (fileName_.ends_with(bakeFileSuffix))
        fileName_.resize(fileName_.size() - bakeFileSuffix.size());
    if (fileName_.empty())
        selfDraw_ = false;
    else
        file_ = OrvSpineBakeManage::getInstance()->loadAnimationFile(
            fileName_, std::string(engine::directoryOf(path)), false);
}

OrvAnimationBakeModel* OrvBakeNode::findAnimation(const std::string& name) const {
    return file_ ? file_->getAnimation(name)
                 : OrvSpineBakeManage::getInstance()->getAnimateByName(fileName_, name);
}

std::vector<std::string> OrvBakeNode::getAnimations() const {
    std::vector<std::string> names;
    if (file_)
        file_->fetchAnimations(&names);
    else
        OrvSpineBakeManage::getInstance()->fetchAnimations(fileName_, &names);
    return names;
}

float OrvBakeNode::getAnimDuration(const std::string& name) const {
    const OrvAnimationBakeModel* const model = findAnimation(name);
    if (!model || model->getTotalBakeFrame() == 0)
        return 0;
    // In seconds: 45 frames at a rate of 30 take 1.5.
    return static_cast<float>(model->getTotalBakeFrame()) / static_cast<float>(model->getCurrentFrameRate());
}

void OrvBakeNode::setTexture(Texture* texture) {
    if (texture_ == texture)
        return;
    removeFromCache(texture_.get());
    texture_ = texture;
}

void OrvBakeNode::addBigTexMap(const std::string& name, Texture* texture) {
    engine::log("tq_test 增加图片 : %s ", name.c_str());
    if (bigTexMap_.at(name) == texture)
        return;
    removeFromCache(bigTexMap_.at(name));
    bigTexMap_.insert(name, texture);
}

void OrvBakeNode::removeBigTexMap(const std::string& name) {
    engine::log("tq_test 移除图片 : %s ", name.c_str());
    removeFromCache(bigTexMap_.at(name));
    bigTexMap_.erase(name);
}

// ---- Playing

bool OrvBakeNode::playAnimation(const std::string& name, bool loop, float speed) {
    if (fileName_.empty()) {
        selfDraw_ = false;
        return false;
    }
    if (switchAnimation(name, loop)) {
        startAutoDraw();
        // Comes after the switch, as the rate belongs to the new model. Speed 1 gives 15 frames
        // per second, speed 2 gives 30.
        currentAnimation_->setCurrentFrameRate(engine::toInt(speed * framesPerSecond));
        handleEvent(eventCallBack_);
    }
    // A name that is not found also ends here, with the node left without an animation. False
    // stands for a missing file name.
    return true;
}

bool OrvBakeNode::switchAnimation(const std::string& name, bool loop) {
    // Stops first, so that the listener still gets the name of the old animation. The event
    // callback is cleared below, and callers that want events set it again with handleEvent().
    stopCurrentAnimation();
    start(findAnimation(name));
    currentEventCallBack_ = nullptr;
    loop_ = loop;
    return bool(currentAnimation_);
}

void OrvBakeNode::setBakeFrame(const OrvBakeNodeFrame& frame) {
    bakeFrame_ = frame;
    if (frame.animationName.empty()) {
        selfDraw_ = false;
    } else if (switchAnimation(frame.animationName, frame.loop)) {
        // The timeline now sets the time, so the node's own timer must not move the playhead as
        // well. The time counts from the restart in switchAnimation(), which also left no callback
        // to tell events to.
        stopAutoDraw();
        selfDraw_ = true;
        updateSelfFunc(frame.time, true);
    }
}

bool OrvBakeNode::playMixAnimation(const std::string& name, bool loop, float mixSeconds, Vec2 offset) {
    if (!currentAnimation_ || (isMixing() && !finished_))
        return false;
    const RefPtr<OrvMixAnimationBakeModel> mix = engine::adopt(new OrvMixAnimationBakeModel());
    // What a cross-fade showed when it was stopped cannot be the start of another one.
    const OrvAnimationBakeModel* const from = isMixing() ? nullptr : currentAnimation_.get();
    if (!mix->setMixInfo(playhead_.getFrame(), mixSeconds, slots_->copyStates(), findAnimation(name), from,
                         offset))
        return playAnimation(name, loop, 1);
    // The slots stay those of the previous animation and retain its model, to which their states
    // refer. During the cross-fade loop_ has no effect; it counts for the animation that follows.
    currentAnimation_ = mix;
    handleEvent(eventCallBack_);
    playhead_.restartMix(mix->getTotalBakeFrame());
    loop_ = loop;
    finished_ = false;
    return true;
}

bool OrvBakeNode::stopCurrentAnimation() {
    // Set before the listener is called, so a listener that stops the animation again gets false
    // and causes no second OBN_STOP.
    if (std::exchange(finished_, true))
        return false;
    tellListener(OBN_STOP);
    return true;
}

bool OrvBakeNode::pauseCurrentAnimation() {
    if (finished_)
        return false;
    paused_ = true;
    tellListener(OBN_PAUSE);
    return true;
}

bool OrvBakeNode::resumeCurrentAnimation() {
    if (finished_)
        return false;
    paused_ = false;
    tellListener(OBN_RESUME);
    return true;
}

void OrvBakeNode::start(OrvAnimationBakeModel* model) {
    keepThisFrame(currentAnimation_.get());
    keepThisFrame(slots_.get());
    currentAnimation_ = model;
    slots_ = nullptr;
    // A node that is not finished therefore has an animation, on which tellListener() relies.
    finished_ = !model;
    paused_ = false;
    if (model) {
        // A restart of the same model gets new slots too, by which tellEvents() recognizes it.
        slots_ = engine::adopt(new BakeSlots(model, attachments_));
        playhead_.restart(model->getTotalBakeFrame());
    }
}

void OrvBakeNode::handleEvent(const EventCallback& callback) {
    currentEventCallBack_ = callback;
    toldEventFrames_.clear();
}

void OrvBakeNode::tellEvents(float begin, float end) {
    // Call a copy, because the callback may replace itself.
    const EventCallback callback = currentEventCallBack_;
    if (!callback)
        return;
    const RefPtr<OrvAnimationBakeModel> animation = currentAnimation_;
    const RefPtr<BakeSlots> slots = slots_;  // There are new ones with each start.
    // The same model may have been started again, so the slots are compared as well. Holding the
    // old ones keeps their address from being reused for the new.
    const auto goesOn = [&] { return !finished_ && currentAnimation_ == animation && slots_ == slots; };
    animation->handleEventByFrame(begin, end, [&](const EventMD& events) {
        // Each frame is told once until handleEvent() clears the set. Looping does not repeat it,
        // but a callback set at position 5 hears an event at position 2 on the next pass.
        if (!goesOn() || !toldEventFrames_.insert(events.frame).second)
            return;
        for (const std::string& name : events.eventName) {
            if (goesOn())
                callback(name);
        }
    });
}

void OrvBakeNode::tellListener(OBN_STATE state) {
    // Call a copy, because the listener may replace itself.
    const Listener listener = listener_;
    if (!listener)
        return;
    // The listener may also release the node, with which the callers go on.
    keepThisFrame(this);
    const std::string animation = state == OBN_MIX_FINISH ? "" : currentAnimation_->getAimationName();
    listener(animation, state);
}

// ---- The clock

void OrvBakeNode::startAutoDraw() {
    selfDraw_ = true;
    scheduleOwnUpdate();
}

void OrvBakeNode::scheduleOwnUpdate() {
    const auto updateOnce = [this](float dt) {
        // A scene file's node is scheduled by its loader as well.
        if (!engine::mainScheduler().isUpdateScheduled(this))
            update(dt);
    };
    if (!isScheduled(ownUpdate))
        schedule(updateOnce, ownUpdate);
}

void OrvBakeNode::stopAutoDraw() {
    unschedule(ownUpdate);
}

void OrvBakeNode::cleanup() {
    // Both flags are read before Node::cleanup() and the updates scheduled again after it, so
    // cleaning up does not end them.
    const bool isUpdatedByOthers = engine::mainScheduler().isUpdateScheduled(this);
    const bool updatesItself = isScheduled(ownUpdate);
    Node::cleanup();
    if (isUpdatedByOthers)
        engine::mainScheduler().scheduleUpdate(this, 0, !isAwake());
    if (updatesItself)
        scheduleOwnUpdate();
}

void OrvBakeNode::update(float dt) {
    if (selfDraw_ && !host_)
        updateSelfFunc(dt, false);
}

void OrvBakeNode::updateSelfFunc(float dt, bool byTimeline) {
    if (!currentAnimation_)
        return;
    // A callback may release the last other reference to the node.
    const RefPtr<OrvBakeNode> alive(this);
    // Comes before the checks below, so attached nodes are still updated while this one is paused
    // or finished.
    attachments_.update(dt, byTimeline);
    if (finished_)
        return;
    if (!paused_) {
        const auto rate = static_cast<float>(currentAnimation_->getCurrentFrameRate());
        const float before = playhead_.getPosition();
        playhead_.moveTo(before + rate * dt);
        // At the end the range is left open. With 30 frames and no overrun the end is position 29,
        // but an event stamped 29 lies at 30 and could be missed.
        tellEvents(before, isAtEnd() ? INFINITY : playhead_.getPosition());
    }
    // A callback may have stopped the animation, or started another one.
    if (finished_ || !isAtEnd())
        return;

    if (isMixing()) {
        // start() keeps the cross-fade until the end of the frame. It leaves loop_ and the event
        // callback alone, so both apply to the next animation.
        start(static_cast<OrvMixAnimationBakeModel&>(*currentAnimation_).getNextAnimation());
        tellListener(OBN_MIX_FINISH);
    } else if (loop_ && byTimeline) {
        playhead_.wrapFrame();
    } else if (loop_) {
        playhead_.loop();
        // The call above reported the rest of the old pass; this one reports what the new pass has
        // already covered.
        tellEvents(BakePlayhead::start, playhead_.getPosition());
    } else {
        playhead_.holdLastFrame();
        // Set before the listener is told, so it can start another animation without an OBN_STOP,
        // and nothing here overwrites the new state.
        finished_ = true;
        tellListener(OBN_FINISH);
    }
}

bool OrvBakeNode::isAtEnd() const {
    const double end = playhead_.getFrameCount() - 1 + double(currentAnimation_->getLastDrawOverTime());
    // The negation makes NaN count as the end too; with >= such a position would never reach it.
    return !(playhead_.getPosition() < end);
}

void OrvBakeNode::mergeTwoVert(std::span<engine::Vertex> first, std::span<const engine::Vertex> second,
                               Vec2 offset) const {
    // Blends in place: x = 10 and 20 with t = 0.25 and an offset of 5 give 17.5. A second call on
    // the same vertices would add the offset again, so `first` must be refilled before each blend.
    ENGINE_ASSERT(first.size() == second.size());
    const size_t count = std::min(first.size(), second.size());
    const float t = playhead_.getFraction();
    // The first vertices decide for the whole slot whether colors are blended.
    const bool changesColor = count > 0 && first[0].color != second[0].color;
    for (size_t i = 0; i < count; ++i) {
        first[i].x += offset.x + (second[i].x - first[i].x) * t;
        first[i].y += offset.y + (second[i].y - first[i].y) * t;
        if (changesColor)
            first[i].color = blend(first[i].color, second[i].color, t);
    }
}

// ---- Attached nodes, and following another node

void OrvBakeNode::addAttachNodeBeforeSlot(const std::string& slotName, OrvBakeNode* node) {
    if (!node || node == this || node->attachments_.contains(this)) {
        engine::log("OrvBakeNode: this node cannot be attached to the slot \"%s\"", slotName.c_str());
        return;
    }
    attachments_.add(slotName, node, this);
}

void OrvBakeNode::setHost(OrvBakeNode* host) {
    host_ = host;
    if (!host)
        selfDraw_ = true;
}

void OrvBakeNode::addFatherNodeBindMove(const std::string& boneName, OrvBakeNode* father) {
    if (father && !boneName.empty())
        follower_.follow(boneName, father);
}

Vec2 OrvBakeNode::getFatherBoneOffset(const std::string& boneName) const {
    return getBoneOffset(boneName);
}

Vec2 OrvBakeNode::getFatherBoneOffsetByIndex(int index) const {
    return getBoneOffset(index);
}

template <typename Bone>
Vec2 OrvBakeNode::getBoneOffset(const Bone& bone) const {
    if (!currentAnimation_)
        return {};
    // The model counts from 0 here.
    const int frame = playhead_.getFrame() - 1;
    // The first frame has no previous point. In frame 5 with a fraction of 0.25, the result lies a
    // quarter of the way from point 3 to point 4.
    if (frame <= 0)
        return currentAnimation_->getABakeModePoint(bone, 0);
    const Vec2 previous = currentAnimation_->getABakeModePoint(bone, frame - 1);
    return previous.lerp(currentAnimation_->getABakeModePoint(bone, frame), playhead_.getFraction());
}

// The index is a position among the bones of the current animation, so look it up again when
// another one starts.
int OrvBakeNode::getFatherBoneOffsetIndex(const std::string& boneName) const {
    return currentAnimation_ ? currentAnimation_->getBoneAttachsSearchIndex(boneName) : -1;
}
