#pragma once

#include <string>

#include "engine/ui/TableViewCell.h"
#include "lumora/loaders/NodeLoader.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

/// One app in the strip of house ads that is shown after a level. Its tag and its name are the index and the
/// id of the app's ad.
class TorvexGameOverIconAdCell : public engine::TableViewCell, public AdScene {
public:
    static TorvexGameOverIconAdCell* create();
    /// Returns an empty cell owned by the release pool, or null if its scene cannot be read.
    static TorvexGameOverIconAdCell* Layer();

    TorvexGameOverIconAdCell() : AdScene{"nodeIconAd"} {}

    /// Shows the icon of an app. Nothing changes if the icon's scene cannot be read.
    void setContent(const std::string& ccbiPath);

    void completedAnimationSequenceNamed(const char* name, int sequenceId, int tag) override;
};

class TorvexGameOverIconAdCellLoader : public lumora::LoaderOf<TorvexGameOverIconAdCell, lumora::NodeLoader> {
};
