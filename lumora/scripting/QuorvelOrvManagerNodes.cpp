/*
 * Finds nodes of a scene by key and changes or reads them: texts, textures, progress, visibility,
 * world positions, file animations and timelines. Lookups are handed the caller's `error`, and a
 * null result ends the operation there. The variants that take a path first find the manager of
 * that sub-scene and then call the plain method on it, so the real work stands in one place. File
 * animations pass through createAnimFileAction, which builds and tags the action, and then
 * runAnimFile, which starts it.
 */
#include <optional>

#include "engine/actions/Action.h"
#include "engine/app/Director.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/label/LabelPlus.h"
#include "engine_ext/label/OrvLabel.h"
#include "lumora/scripting/QuorvelOrvManager.h"
#include "lumora/scripting/waiters/ActionWaiters.h"
#include "lumora/scripting/waiters/TimelineWaiters.h"
#include "lumora/timeline/LumoraAnim.h"
#include "lumora/timeline/ORVAnimationManager.h"

namespace lumora {
namespace {

using engine::Node;
using engine::Vec2;

/// Calls `change` for the label with that key, or for each layer of a LabelPlus. If there is none, only sets
/// `error`.
template <typename Change>
void changeLabels(const QuorvelOrvManager& scene, const std::string& key, QuorvelErrorInfo& error,
                  Change change) {
    // The lookup gets `error` itself, so a missing node returns without a second message that
    // would replace the first.
    Node* const node = scene.getNodeByKey(key, error);
    if (!node)
        return;
    // `change` is instantiated for engine::Label and for OrvLabel, so it has to be generic, and
    // what it calls must exist on both types with fitting parameters.
    if (auto* const label = dynamic_cast<engine::Label*>(node)) {
        change(*label);
    } else if (auto* const pair = dynamic_cast<OrvLabel*>(node)) {
        change(*pair);
    } else if (auto* const stack = dynamic_cast<LabelPlus*>(node)) {
        // Each layer gets the same change, so that the layers keep showing the same text. A stack
        // without layers changes nothing and sets no error.
        for (engine::Label* const layer : stack->getLabels())
            change(*layer);
    } else {
        // Reached only if the node exists but is none of the three label types.
        error = {QuorvelErrorInfo::target, "[" + key + "] 名字对应的节点不是字体"};
    }
}

}  // namespace

// ---- Labels

void QuorvelOrvManager::setLabelTitle(const std::string& key, const std::string& title,
                                      QuorvelErrorInfo& error) const {
    // The lambda may capture by reference because changeLabels calls it before returning and does
    // not keep it.
    changeLabels(*this, key, error, [&](auto& label) { label.setLocalizationString(title); });
}

void QuorvelOrvManager::setSuborvLabelTitle(const std::string& path, const std::string& key,
                                            const std::string& title, QuorvelErrorInfo& error) const {
    // The title is set by the found scene, so `key` is looked up there and not in this scene.
    if (const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->setLabelTitle(key, title, error);
}

void QuorvelOrvManager::updatePlaceHolder(const std::string& key, const std::string& first,
                                          const std::string& second, const std::string& third,
                                          const std::string& fourth, QuorvelErrorInfo& error) const {
    // The four texts go on together and in this order. To change one of them, a caller has to pass
    // the other three again.
    changeLabels(*this, key, error,
                 [&](auto& label) { label.updatePlaceHolderContent(first, second, third, fourth); });
}

void QuorvelOrvManager::updateSuborvPlaceHolder(const std::string& path, const std::string& key,
                                                const std::string& first, const std::string& second,
                                                const std::string& third, const std::string& fourth,
                                                QuorvelErrorInfo& error) const {
    if (const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->updatePlaceHolder(key, first, second, third, fourth, error);
}

// ---- Sprites and progress bars

void QuorvelOrvManager::setSpriteImage(const std::string& key, const std::string& image,
                                       QuorvelErrorInfo& error) const {
    engine::Sprite* const sprite = getNodeByKey<engine::Sprite>(key, error);
    if (!sprite)
        return;
    // The texture cache is asked first. If it returns null, the sprite keeps the texture it has
    // and `error` names the image.
    if (engine::Director::getInstance()->getTextureCache()->addImage(image))
        sprite->setTexture(image);
    else
        error = {QuorvelErrorInfo::target, "[" + image + "] 没有找到这个纹理"};
}

void QuorvelOrvManager::setSuborvSpriteImage(const std::string& path, const std::string& key,
                                             const std::string& image, QuorvelErrorInfo& error) const {
    if (const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->setSpriteImage(key, image, error);
}

void QuorvelOrvManager::setSpritePlist(const std::string& key, const std::string& sheet,
                                       const std::string& frame, QuorvelErrorInfo& error) const {
    engine::Sprite* const sprite = getNodeByKey<engine::Sprite>(key, error);
    if (!sprite)
        return;
    // Without a player there is nowhere to look for the frame, so that case ends in the same error
    // as an unknown frame. The sprite is touched only once a frame has been found.
    if (engine::SpriteFrame* const found =
            player_ ? player_->getSpriteFrameByName(frame, sheet, true) : nullptr)
        sprite->setSpriteFrame(found);
    else
        error = {QuorvelErrorInfo::target, "[" + sheet + "] [" + frame + "] 没有找到这个纹理"};
}

void QuorvelOrvManager::setSuborvSpritePlist(const std::string& path, const std::string& key,
                                             const std::string& sheet, const std::string& frame,
                                             QuorvelErrorInfo& error) const {
    if (const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->setSpritePlist(key, sheet, frame, error);
}

void QuorvelOrvManager::orvProgressBar(const std::string& key, float percentage,
                                       QuorvelErrorInfo& error) const {
    // The percentage is passed on as it comes, without a range check here.
    if (engine::ProgressTimer* const bar = getNodeByKey<engine::ProgressTimer>(key, error))
        bar->setPercentage(percentage);
}

void QuorvelOrvManager::suborvProgressBar(const std::string& path, const std::string& key, float percentage,
                                          QuorvelErrorInfo& error) const {
    if (const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->orvProgressBar(key, percentage, error);
}

// ---- Visibility and places

void QuorvelOrvManager::showNode(const std::string& key, QuorvelErrorInfo& error) const {
    if (Node* const node = getNodeByKey(key, error))
        node->setVisible(true);
}

// Has the parent convert the position, because a node's position is given in its parent's
// coordinates. If the parent's origin lies at (100, 50) in the world, without rotation or scale, a
// node at (10, 5) gives (110, 55). Failures return a default Vec2, which only `error` tells apart
// from a real position.
Vec2 QuorvelOrvManager::getWorldPosition(const std::string& key, QuorvelErrorInfo& error) const {
    const Node* const node = getNodeByKey(key, error);
    if (!node)
        return {};
    if (const Node* const parent = node->getParent())
        return parent->convertToWorldSpace(node->getPosition());
    // A node that is not attached to anything, or is the root, has no parent whose space could be
    // converted.
    error = {QuorvelErrorInfo::target, "没有找到父节点无法转化为世界坐标"};
    return {};
}

// Does the whole lookup and conversion for one coordinate. X and Y are therefore two separate
// readings, and belong together only if the node has not moved in between.
float QuorvelOrvManager::getNodeGlobalPostionX(const std::string& key, QuorvelErrorInfo& error) const {
    return getWorldPosition(key, error).x;
}

float QuorvelOrvManager::getNodeGlobalPostionY(const std::string& key, QuorvelErrorInfo& error) const {
    return getWorldPosition(key, error).y;
}

float QuorvelOrvManager::getSuborvNodeGlobalPostionX(const std::string& path, const std::string& key,
                                                     QuorvelErrorInfo& error) const {
    const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error);
    // The 0 for a missing scene is also a valid coordinate, so callers have to look at `error`.
    return scene ? scene->getNodeGlobalPostionX(key, error) : 0;
}

float QuorvelOrvManager::getSuborvNodeGlobalPostionY(const std::string& path, const std::string& key,
                                                     QuorvelErrorInfo& error) const {
    const QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error);
    return scene ? scene->getNodeGlobalPostionY(key, error) : 0;
}

// ---- Animation files

engine::FiniteTimeAction* QuorvelOrvManager::createAnimFileAction(const Node& node, const std::string& file,
                                                                  Vec2 from, Vec2 to, bool orientToPath,
                                                                  QuorvelErrorInfo& error) {
    // The parent is needed to convert the two points below. Testing it first also means that no
    // file is loaded for a detached node.
    const Node* const parent = node.getParent();
    if (!parent) {
        error = {QuorvelErrorInfo::target, "播放动画文件的节点，没有父节点，所以他不能播放"};
        return nullptr;
    }
    LumoraAnim* const animation = LumoraAnim::createFromAnimFile(file);
    if (!animation) {
        error = {QuorvelErrorInfo::target, "[" + file + "] 没有找到这个动画"};
        return nullptr;
    }
    // `from` and `to` are world positions, while the node moves in its parent's space. This is the
    // reverse of getWorldPosition: with the parent's origin at (100, 50), unrotated and unscaled,
    // the world point (110, 55) becomes (10, 5). The points are converted once, so the path goes
    // along with the parent if that moves later.
    animation->setStartPosition(parent->convertToNodeSpace(from));
    animation->setEndPosition(parent->convertToNodeSpace(to));
    engine::FiniteTimeAction* const action = animation->getAction(orientToPath);
    // The common tag lets file animations be told apart from other actions on the same node. The
    // action is only built here; running it is left to the caller.
    action->setTag(fileTag);
    return action;
}

// Needs a node that is not null, since it is dereferenced at once. If the action cannot be
// created, `completion` is dropped without being called, so a caller that waits for it must check
// `error` too.
void QuorvelOrvManager::runAnimFile(Node* node, const std::string& file, Vec2 from, Vec2 to,
                                    bool orientToPath, std::function<void()> completion,
                                    QuorvelErrorInfo& error) {
    if (engine::FiniteTimeAction* const action =
            createAnimFileAction(*node, file, from, to, orientToPath, error))
        runActionAndCall(node, action, std::move(completion));
}

void QuorvelOrvManager::nodeSetAnimAction(const std::string& key, const std::string& file, Vec2 from, Vec2 to,
                                          bool orientToPath, QuorvelErrorInfo& error) const {
    // No completion is passed, so nothing is told when the animation ends.
    if (Node* const node = getNodeByKey(key, error))
        runAnimFile(node, file, from, to, orientToPath, nullptr, error);
}

// ---- Timelines

void QuorvelOrvManager::playOneTimeLine(const std::string& sequenceId, int32_t tag) {
    // A missing player and an unknown sequence both end as nullopt, and then nothing plays. There
    // is no `error` parameter to report it. The test is for a value and not for a number other
    // than zero, so a sequence with id 0 plays too.
    const std::optional<int32_t> id = player_ ? findSequence(*player_.get(), sequenceId) : std::nullopt;
    if (id)
        player_->runAnimationsWithTag(*id, tag);
}

void QuorvelOrvManager::stopTimeLine() {
    if (player_)
        player_->stopAllNodeAction();
}

// Can be const although it starts a timeline, because the change happens in the manager that is
// found and not in this one.
void QuorvelOrvManager::playSuborvTimeLine(const std::string& path, const std::string& sequenceId,
                                           QuorvelErrorInfo& error) const {
    if (QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->playTimeLine(sequenceId);
}

void QuorvelOrvManager::stopSuborvTimeLine(const std::string& path, QuorvelErrorInfo& error) const {
    if (QuorvelOrvManager* const scene = getQuorvelOrvManagerByPath(path, error))
        scene->stopTimeLine();
}

// Looks the path up directly in subSceneManagers_ instead of through getQuorvelOrvManagerByPath.
// It takes no `error`, so a null scene gives a null result without a report.
ORVAnimationManager* QuorvelOrvManager::getSubORVAnimationManager(const std::string& path) const {
    const QuorvelOrvManager* const scene = subSceneManagers_.at(path);
    return scene ? scene->getORVAnimationManager() : nullptr;
}

}  // namespace lumora
