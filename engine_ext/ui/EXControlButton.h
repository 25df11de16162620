#pragma once

#include "engine/ui/TouchButton.h"

/// The button of binary scene files: a touch area over the nodes that are its picture.
class EXControlButton : public engine::TouchButton {
public:
    static EXControlButton* create() { return engine::create<EXControlButton>(); }
};
