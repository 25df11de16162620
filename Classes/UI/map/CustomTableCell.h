#pragma once

#include <cstdint>

#include "engine/base/RefVector.h"
#include "engine/ui/TableViewCell.h"

class IG_LevelNormal;

/// One page of the map: a picture and the level buttons on it. Its tag is its kind, and it is reused for any
/// page of that kind.
class CustomTableCell : public engine::TableViewCell {
public:
    static CustomTableCell* create();

    CustomTableCell();

    /// Builds a page of the kind. A missing picture or layout file leaves that part of the page empty.
    virtual void initUIByTag(int64_t index, int kind);
    /// Numbers the buttons for the page `index`, and shows the labels of the levels that are reached.
    virtual void refreshUI(int64_t index);

    /// Returns the page's buttons, lowest level first.
    const engine::RefVector<IG_LevelNormal>& getIgLevelNormals() const { return buttons_; }

protected:
    ~CustomTableCell() override;

private:
    engine::RefVector<IG_LevelNormal> buttons_;
};
