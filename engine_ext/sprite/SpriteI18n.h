#pragma once

#include "engine/base/Value.h"
#include "engine/sprite/Sprite.h"

/// A sprite with a picture for each language. Whoever makes it sets the first picture; it changes pictures by
/// itself when the language changes while it is in the running scene.
class SpriteI18n : public engine::Sprite {
public:
    static SpriteI18n* create();
    bool init() override;

    /// By language code a list of two texts: a sheet and the name of a frame in it, or "" and a picture file.
    /// The picture shown stays.
    void setSpriteFrameI18n(const engine::ValueMap& table) { table_ = table; }
    const engine::ValueMap& getSpriteFrameI18n() const { return table_; }

private:
    void onLanguageChanged();

    engine::ValueMap table_;
};
