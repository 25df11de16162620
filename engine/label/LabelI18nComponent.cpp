/*
 * Runs a callback on language changes between onEnter() and onExit(), which add and remove the
 * component as a listener. Both look up the current localizer anew, so the same one must be
 * installed at both moments.
 */
#include "engine/label/LabelI18nComponent.h"

#include "engine/scene/Node.h"

namespace engine {

bool LabelI18nComponent::addTo(Node* owner, std::function<void()> callback) {
    const RefPtr<LabelI18nComponent> component = adopt(new LabelI18nComponent());
    component->setName("LabelI18nComponent");
    component->setCallback(std::move(callback));
    return component->init() && owner->addComponent(component.get());
}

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
