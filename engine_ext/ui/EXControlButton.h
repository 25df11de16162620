#pragma once

#include "engine/ui/TouchButton.h"

/// The button type of binary scene files. It is only a touch area; other nodes provide its appearance.
class EXControlButton : public engine::TouchButton {
public:
    static EXControlButton* create() { return engine::create<EXControlButton>(); }
};
