/*
 * Stores the area id, sheet files and speed that an animation manager is given, and answers the
 * calls that run, stop or refresh timelines with a log line naming the call. Apart from
 * updateSpeed, those calls leave the manager's fields alone. Completions and delegates passed to
 * them are not called, so nothing may depend on being notified.
 */
#include "engine/actions/Action.h"
#include "engine/actions/ActionInterval.h"
#include "engine/base/Log.h"
#include "engine/texture/SpriteFrame.h"
#include "lumora/ORVAnimationManager.h"

namespace lumora {
namespace {

// Callers pass __func__, which has neither class nor parameters, so both runAnimations overloads
// log the same text.
void logMissing(const char* operation) {
    engine::log("Timelines do not play yet: %s", operation);
}

}  // namespace

void ORVAnimationManager::setAreaId(const std::string& areaId) {
    areaId_ = areaId;
}

// Each call replaces both sets instead of adding to them.
void ORVAnimationManager::setReaderPlist(const std::set<std::string>& sheets,
                                         const std::set<std::string>& sheets2) {
    sheetFiles_ = sheets;
    readerSheetFiles_ = sheets2;
}

// The result is null for every name, so callers must check it before use.
engine::SpriteFrame* ORVAnimationManager::getSpriteFrameByName(const std::string&, const std::string&, bool) {
    logMissing(__func__);
    return nullptr;
}

void ORVAnimationManager::resetSpriteFrameOfAllChildrenAnimtion() {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimationsForSequenceIdTweenDuration(int, float, AnimationCompletion,
                                                                  ORVAnimationManagerDelegate*) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimationsForSequenceNamed(const char*) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimationsForSequenceNamedTweenDuration(const char*, float,
                                                                     AnimationCompletion) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimations(const char*, float) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimations(int, float) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimationsWithTag(int, int) {
    logMissing(__func__);
}

void ORVAnimationManager::runAnimationsWithListen(int, ORVAnimationManagerDelegate*) {
    logMissing(__func__);
}

void ORVAnimationManager::refreshStatusOnFirstFream(int, float) {
    logMissing(__func__);
}

void ORVAnimationManager::stopAllNodeAction() {
    logMissing(__func__);
}

// The speed is kept even though the call is logged like the others.
void ORVAnimationManager::updateSpeed(float speed) {
    animationSpeed_ = speed;
    logMissing(__func__);
}

// Null, not an empty string: building a std::string from it unchecked is undefined behaviour.
const char* ORVAnimationManager::getRunningSequenceName() const {
    return nullptr;
}

}  // namespace lumora
