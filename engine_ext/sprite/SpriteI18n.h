#pragma once

#include "engine/base/Value.h"
#include "engine/sprite/Sprite.h"

/// A sprite with a different image for each language. Its creator must set the initial image. After that, the
/// sprite switches images whenever the language changes while it is in the running scene.
class SpriteI18n : public engine::Sprite {
public:
    /// What scene files store in place of a sprite sheet if the image is a file of its own.
    static constexpr const char* regularFile = "Use regular file";

    static SpriteI18n* create();
    bool init() override;

    /// Sets the images, keyed by language code. Each value is a list of two strings: a sprite sheet and the
    /// name of a frame in it, or "" or `regularFile` and an image file. Does not change the image that is
    /// currently shown.
    void setSpriteFrameI18n(const engine::ValueMap& table) { table_ = table; }
    const engine::ValueMap& getSpriteFrameI18n() const { return table_; }

    /// Shows the image of the current language. Does nothing if there is none.
    void showImageOfLanguage();

private:
    engine::ValueMap table_;
};
