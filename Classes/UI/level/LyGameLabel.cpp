/*
 * Loads the label layer from its scene and, once it is loaded, turns off its touches and requires
 * the labels that make up the display.
 */
#include "Classes/UI/level/LyGameLabel.h"

#include "engine/label/Label.h"

LyGameLabel* LyGameLabel::Layer() {
    return dynamic_cast<LyGameLabel*>(
        read("lyGame_label.lumora", {{"LyGameLabel", engine::adopt(new LyGameLabelLoader())}}));
}

void LyGameLabel::onNodeLoaded(engine::Node* /*node*/, lumora::NodeLoader* /*loader*/) {
    setTouchEnabled(false);
    requireMembers<engine::Node>({"labelRoot"});
    requireMembers<engine::Label>({"cellGoal1_label", "cellGoal2_label", "cellGoal3_label", "cellGoal4_label",
                                   "lbMoveLimit", "lbLevel"});
}
