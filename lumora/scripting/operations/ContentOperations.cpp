#include "engine/app/Director.h"
#include "engine/math/WholeNumber.h"
#include "engine/sprite/ActionProgress.h"
#include "engine/sprite/ProgressTimer.h"
#include "engine/sprite/Sprite.h"
#include "engine/texture/TextureCache.h"
#include "engine_ext/label/LbNumberIncrease.h"
#include "lumora/scripting/BTCurveActionFactory.h"
#include "lumora/scripting/operations/OperationFamilies.h"
#include "lumora/timeline/ORVAnimationManager.h"
#include "skeleton/SkeletonNode4.h"

/// Operations on what nodes show: images, skeletons, progress and counts.
namespace lumora {
namespace {

using engine::ProgressTimer;
using engine::Sprite;
using skeleton::SkeletonNode;
using skeleton::SkeletonNode4;

// The names of images are read, and reported if they are missing, before the scene and its sprite are looked
// up.

void setSpriteImage(const std::string& key, const TemporaryText& image, QuorvelOrvManager& scene,
                    QuorvelErrorInfo& error) {
    Sprite* const sprite = scene.getNodeByKey<Sprite>(key, error);
    if (!sprite)
        return;
    if (engine::Director::getInstance()->getTextureCache()->addImage(image))
        sprite->setTexture(image);
    else
        error = {QuorvelErrorInfo::target, "[" + image + "] 没有找到这个纹理"};
}

void setSpritePlist(const std::string& key, const TemporaryText& sheet, const TemporaryText& name,
                    QuorvelOrvManager& scene, QuorvelErrorInfo& error) {
    Sprite* const sprite = scene.getNodeByKey<Sprite>(key, error);
    if (!sprite)
        return;
    ORVAnimationManager* const player = scene.getORVAnimationManager();
    if (engine::SpriteFrame* const frame = player ? player->getSpriteFrameByName(name, sheet, true) : nullptr)
        sprite->setSpriteFrame(frame);
    else
        error = {QuorvelErrorInfo::target, "[" + sheet + "] [" + name + "] 没有找到这个纹理"};
}

template <typename Skeleton>
void setSkin(Skeleton& skeleton, const std::string& skin) {
    skeleton.setSkin(skin);
    skeleton.setSlotsToSetupPose();
}

template <typename Skeleton>
void setAnimation(Skeleton& skeleton, const std::string& animation, bool isLoop) {
    skeleton.setAnimation(0, animation, isLoop);
}

void moveProgress(ProgressTimer& bar, TemporaryNumber duration, TemporaryNumber from, TemporaryNumber to,
                  const std::string& ease) {
    engine::ActionInterval* const progress = engine::ProgressFromTo::create(duration, from, to);
    bar.runAction(BTCurveActionFactory::createEaseAction(progress, ease, 0));
}

void countOnLabel(engine::Node& label, TemporaryNumber duration, TemporaryNumber from, TemporaryNumber to,
                  const std::string& ease) {
    engine::ActionInterval* const count =
        orvaction::LbNumberIncrease::create(duration, engine::toInt(from), engine::toInt(to));
    label.runAction(BTCurveActionFactory::createEaseAction(count, ease, 0));
}

}  // namespace

OperationFamily getContentOperations() {
    OperationFamily family;
    family.steps = {
        {"setSpriteImage", "setSuborvSpriteImage", setSpriteImage},
        {"setSpritePlist", "setSuborvSpritePlist", setSpritePlist},

        {"setSpineSkeletonSkin", "setSubOrvSpineSkeletonSkin", setSkin<SkeletonNode>},
        {"setSpineSkelFrame", "setSubOrvSpineSkelFrame", setAnimation<SkeletonNode>},
        {"setSpine4SkeletonSkin", "setSubOrvSpine4SkeletonSkin", setSkin<SkeletonNode4>},
        {"setSpine4SkelFrame", "setSubOrvSpine4SkelFrame", setAnimation<SkeletonNode4>},

        {"orvProgressBar", "sceneProgressBar", &ProgressTimer::setPercentage},
        {"progressBarUpdate", "sceneProgressBarUpdate", moveProgress},
        {"labelNumberIncrease", "sceneLabelNumberIncrease", countOnLabel},
    };
    return family;
}

}  // namespace lumora
