#pragma once

#include <functional>
#include <string>

#include "engine/label/LabelLocalizer.h"
#include "engine/scene/Component.h"

namespace engine {

/// Runs a callback whenever the language changes while its owner is in the running scene.
class LabelI18nComponent : public Component, public I18nListener {
public:
    /// Adds a component with this callback to `owner`. Returns false if the owner already has one.
    static bool addTo(Node* owner, std::function<void()> callback);

    void setCallback(std::function<void()> callback) { callback_ = std::move(callback); }

    void onEnter() override;
    void onExit() override;
    void onLanguageChanged(const std::string& code) override;

private:
    std::function<void()> callback_;
};

}  // namespace engine
