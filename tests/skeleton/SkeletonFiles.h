/*
 * Stores a small skeleton and its atlas as files, so that loading by file name can be tested. The
 * skeleton is written as JSON and converted, which keeps it readable here.
 */
#pragma once

#include <string>

#include "skeleton/AttachmentLoader.h"
#include "skeleton/JsonReader.h"
#include "skeleton/SkeletonDescription.h"
#include "skeleton/tools/BinaryWriter.h"
#include "tests/tools/TestAssets.h"

/// Writes NAME.skel and NAME.atlas: a bone that the animation "walk" moves by 10 points in a second.
inline void writeSkeleton(const TestAssets& folder, const std::string& name) {
    // No atlas is needed, because the skin has no attachments that would ask for pictures.
    skeleton::AtlasAttachmentLoader pictures(nullptr);
    skeleton::SkeletonDescription description;
    skeleton::JsonReader(pictures).parse(R"({"version": 1, "bones": [{"name": "body"}],
        "skins": [{"name": "plain"}],
        "animations": [{"name": "walk",
                        "bones": [{"bone": "body", "position": [[0, 0, 0], [1, 10, 0]]}]}]})",
                                         &description);
    folder.write(name + ".skel", skeleton::toBinary(description));
    // A page without regions is enough for the same reason.
    folder.write(name + ".atlas", "page 8 8 page.png\n");
}
