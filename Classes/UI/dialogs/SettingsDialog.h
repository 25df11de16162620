#pragma once

#include "Classes/UI/dialogs/Dialog.h"

/// What the settings of the map and of a level share: the switches for music and sound, and closing.
class SettingsDialog : public Dialog {
public:
    void onNodeLoaded(engine::Node* node, lumora::NodeLoader* loader) override;
};
