/*
 * Loads the widget from its scene file with its own loader.
 */
#include "Classes/UI/map/IG_MapPower.h"

IG_MapPower* IG_MapPower::Layer() {
    return dynamic_cast<IG_MapPower*>(
        read("IG_MapPower.lumora", {{"IG_MapPower", engine::adopt(new IG_MapPowerLoader())}}));
}
