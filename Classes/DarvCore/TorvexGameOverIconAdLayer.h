#pragma once

#include "Classes/DarvCore/SceneClassLoader.h"
#include "engine/scene/Layer.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdStrip.h"

/// The strip of house ads under the win and lose dialogs; a tap on an app opens its ad. It is filled anew
/// each time it enters the scene, and hidden if there are no ads. The back key belongs to the dialog.
class TorvexGameOverIconAdLayer : public engine::Layer, public AdStrip {
public:
    /// Returns a strip owned by the release pool, or null if its scene cannot be read. The dialogs' scenes
    /// embed one instead.
    static TorvexGameOverIconAdLayer* Layer();

    /// Shows the apps that have an icon now. Does nothing if there is no placement for them.
    void setContent();

    void onEnter() override;

    lumora::ControlSelector onResolveORVCCControlSelector(engine::RefCounted* target,
                                                          const char* name) override;
    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
    void tableCellTouched(engine::TableView* table, engine::TableViewCell* cell) override;

private:
    void onUrlClick(engine::RefCounted* sender, int event);
};

class TorvexGameOverIconAdLayerLoader : public SceneClassLoader<TorvexGameOverIconAdLayer> {};
