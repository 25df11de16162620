#include "lumora/actions/SwitchActions.h"

#include "engine/sprite/Sprite.h"
#include "engine/ui/Control.h"

namespace lumora {

void setControlEnabled(engine::Node* node, bool enabled) {
    if (engine::Control* const control = dynamic_cast<engine::Control*>(node))
        control->setEnabled(enabled);
}

void setMaterialEnabled(engine::Node* node, bool enabled) {
    if (engine::Sprite* const sprite = dynamic_cast<engine::Sprite*>(node))
        sprite->setMaterialEnable(enabled);
}

}  // namespace lumora
