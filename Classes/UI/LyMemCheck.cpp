/*
 * Writes counts of live objects into labels, once on entry and then in each frame. One table pairs
 * a label with its caption and the address of a counter; onNodeLoaded() requires the labels and
 * update() reads the counters through it.
 */
#include "Classes/UI/LyMemCheck.h"

#include <string>

#include "Classes/UI/map/IG_LevelNormal.h"
#include "Classes/effects/clear/EfxCandyDie.h"
#include "Classes/pieces/GameCandy.h"
#include "engine/label/Label.h"

namespace {

struct Counter {
    const char* label;
    const char* caption;
    const int* count;
};

const Counter counters[] = {
    {"lb_QCoreLayer", "QCoreLayer:", &QCoreLayer::_count},
    {"lb_GameCandy", "GameCandy:", &GameCandy::_count},
    {"lb_EfxCandyDie", "EfxCandyDie:", &EfxCandyDie::_count},
    {"lb_GameBoost", "IG_LevelNormal:", &IG_LevelNormal::_levelnormalCnt},
};

}  // namespace

LyMemCheck* LyMemCheck::Layer() {
    return dynamic_cast<LyMemCheck*>(
        read("lyMemCheck.lumora", {{"LyMemCheck", engine::adopt(new LyMemCheckLoader())}}));
}

void LyMemCheck::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    for (const Counter& counter : counters)
        requireMembers<engine::Label>({counter.label});
    // This label is required too, although no row of the table fills it.
    requireMembers<engine::Label>({"lb_GameSprite"});
}

void LyMemCheck::onEnter() {
    QCoreLayer::onEnter();
    // Fills the labels at once, so they do not show the scene's own text until the first scheduled
    // update.
    update(0);
    scheduleUpdate();
}

void LyMemCheck::update(float /*dt*/) {
    for (const Counter& counter : counters) {
        if (engine::Label* const label = getLabel(counter.label))
            label->setString(counter.caption + std::to_string(*counter.count));
    }
}
