#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "engine/base/RefPtr.h"
#include "engine/texture/Texture.h"
#include "skeleton/Atlas.h"
#include "skeleton/AttachmentLoader.h"
#include "skeleton/JsonReader.h"
#include "skeleton/SkeletonData.h"
#include "skeleton/TextureLoader.h"

namespace skeleton {

/// A loader that returns the same white texture for every atlas page.
class WhitePages : public TextureLoader {
public:
    engine::Texture* load(const std::string& path) override {
        lastPath = path;
        if (!texture_) {
            constexpr uint8_t white[4] = {255, 255, 255, 255};
            texture_ = engine::adopt(new engine::Texture());
            texture_->initWithData(white, 1, 1, {1, 1});
        }
        return texture_.get();
    }

    std::string lastPath;

private:
    engine::RefPtr<engine::Texture> texture_;
};

inline engine::RefPtr<Atlas> readAtlas(std::string_view text) {
    WhitePages pages;
    const engine::RefPtr<Atlas> atlas = engine::adopt(new Atlas());
    return atlas->initWithText(text, "folder/test.atlas", pages) ? atlas : nullptr;
}

/// Returns an atlas with a square of 10 points, a region trimmed to its lower right quarter, and
/// a rotated region.
inline engine::RefPtr<Atlas> testAtlas() {
    return readAtlas(
        "page 100 100 page.png\n"
        "region 0 0 10 10 square\n"
        "region 20 0 10 10 quarter\n"
        "trimmed 5 -5 20 20\n"
        "region 40 0 10 20 lying\n"
        "rotated\n");
}

/// Creates skeleton data from JSON fields, adding the version. On failure, prints the reader's error.
inline engine::RefPtr<SkeletonData> readSkeleton(const std::string& fields, float scale = 1) {
    AtlasAttachmentLoader pictures(testAtlas().get());
    JsonReader reader(pictures);
    reader.setScale(scale);
    SkeletonData* const data = reader.read("{\"version\": 1, " + fields + "}");
    EXPECT_TRUE(data) << reader.getError();
    return data;
}

/// An arm along the x axis with a hand at (20, 0). "swing" rotates it up by 90 degrees in one second.
inline const std::string armSkeleton = R"(
    "bones": [{"name": "arm", "position": [10, 0]},
              {"name": "hand", "parent": "arm", "position": [10, 0]}],
    "slots": [{"name": "back", "bone": "arm", "attachment": "square"},
              {"name": "front", "bone": "hand", "attachment": "square"}],
    "skins": [{"name": "plain", "attachments": [{"slot": "back", "picture": "square"},
                                                {"slot": "front", "picture": "square"},
                                                {"slot": "front", "picture": "quarter"}]},
              {"name": "glove", "attachments": [{"slot": "front", "name": "square", "picture": "lying"}]}],
    "animations": [
        {"name": "swing", "bones": [{"bone": "arm", "rotation": [[0, 0], [1, -90]]}]},
        {"name": "stretch", "bones": [{"bone": "hand", "position": [[0, 0, 0], [1, 10, 0]]}]},
        {"name": "change", "slots": [{"slot": "front", "attachment": [[0.5, "quarter"], [0.8, null]]}],
         "drawOrder": [[0.5, ["front", "back"]]], "events": [[0, "begin"], [0.5, "middle"], [1, "end"]]},
        {"name": "instant"}])";

}  // namespace skeleton
