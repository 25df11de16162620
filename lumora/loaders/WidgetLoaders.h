#pragma once

#include "engine/ui/CheckBox.h"
#include "engine_ext/ui/ORVEditBox.h"
#include "lumora/loaders/PropertyLoader.h"

namespace lumora {

/// What all widgets have.
class WidgetLoader : public PropertyLoader {
public:
    WidgetLoader();

protected:
    // Widgets want to hear only of callbacks that are there.
    void onHandlePropTypeCallbacks(engine::Node* node, engine::Node* parent, const std::string& name,
                                   const CallbacksData* callbacks, ORVReader* reader) override;
};

/// The pictures and the state of check boxes.
class AbstractCheckButtonLoader : public WidgetLoader {
public:
    AbstractCheckButtonLoader();
};

class CheckBoxLoader : public LoaderOf<engine::CheckBox, AbstractCheckButtonLoader> {
public:
    CheckBoxLoader();
};

/// Sliders of scene files keep their own size.
class SliderLoader : public WidgetLoader {
public:
    SliderLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
    // Percentages other than the slider's own are switches.
    void onHandlePropTypePercent(engine::Node* node, engine::Node* parent, const std::string& name, int value,
                                 ORVReader* reader) override;
};

class EditBoxLoader : public LoaderOf<ORVEditBox, WidgetLoader> {
public:
    EditBoxLoader();
};

}  // namespace lumora
