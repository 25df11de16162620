#pragma once

#include "engine/ui/CheckBox.h"
#include "engine_ext/ui/ORVEditBox.h"
#include "lumora/loaders/NodeLoader.h"

namespace lumora {

/// Loads the properties common to all widgets.
class WidgetLoader : public NodeLoader {
public:
    WidgetLoader();

protected:
    // Skips null callbacks, so the setters in widget tables never receive one.
    void onHandlePropTypeCallbacks(engine::Node* node, engine::Node* parent, const std::string& name,
                                   const CallbacksData* callbacks, ORVReader* reader) override;
};

/// Loads the images and the selected state of check boxes.
class AbstractCheckButtonLoader : public WidgetLoader {
public:
    AbstractCheckButtonLoader();
};

class CheckBoxLoader : public LoaderOf<engine::CheckBox, AbstractCheckButtonLoader> {
public:
    CheckBoxLoader();
};

/// Creates sliders that keep their stored size instead of taking the size of the bar's texture.
class SliderLoader : public WidgetLoader {
public:
    SliderLoader();

protected:
    engine::Node* createNode(engine::Node* parent, ORVReader* reader) override;
    // Treats any Percent property other than "percent" as a boolean.
    void onHandlePropTypePercent(engine::Node* node, engine::Node* parent, const std::string& name, int value,
                                 ORVReader* reader) override;
};

class EditBoxLoader : public LoaderOf<ORVEditBox, WidgetLoader> {
public:
    EditBoxLoader();
};

}  // namespace lumora
