#pragma once

#include <string>

#include "engine/ui/TableViewCell.h"
#include "lumora/loaders/NodeLoader.h"
#include "torvex_sdk/TorvexClass/TorvexAd/layer/AdScene.h"

/// One app in the strip of a house ad. Its tag and its name are the index and the id of the app's ad.
class TorvexTableViewCell : public engine::TableViewCell, public AdScene {
public:
    static TorvexTableViewCell* create();
    /// Returns a cell owned by the release pool, or null if its scene cannot be read.
    static TorvexTableViewCell* Layer();

    TorvexTableViewCell();
    /// Shows the icon of an app. The cell stays empty if the icon's scene cannot be read.
    void setContent(const std::string& ccbiPath);

    void onEnter() override;
};

class TorvexTableViewCellLoader : public lumora::LoaderOf<TorvexTableViewCell> {};
