#include "engine/label/LabelI18nComponent.h"

namespace engine {

void LabelI18nComponent::onEnter() {
    Component::onEnter();
    LabelLocalizer::current().addListener(this);
}

void LabelI18nComponent::onExit() {
    LabelLocalizer::current().removeListener(this);
    Component::onExit();
}

void LabelI18nComponent::onLanguageChanged(const std::string& /*code*/) {
    if (callback_)
        callback_();
}

}  // namespace engine
