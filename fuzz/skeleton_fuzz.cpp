/*
 * Parses skeleton assets and plays each animation of a skeleton that loads. Atlas input ends after
 * parsing. Skeleton input goes through the JSON or binary reader, which gets its attachments from
 * a loader over a small built-in atlas, and then to play(). The page loader, that atlas and the
 * silent log are set up once and shared by later inputs.
 */
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/base/ReleasePool.h"
#include "engine/texture/Texture.h"
#include "skeleton/Atlas.h"
#include "skeleton/AttachmentLoader.h"
#include "skeleton/BinaryReader.h"
#include "skeleton/JsonReader.h"
#include "skeleton/SkeletonNode.h"
#include "skeleton/TextureLoader.h"

namespace {

class EmptyPages : public skeleton::TextureLoader {
public:
    // Returning no texture keeps page names in the input from opening any file.
    engine::Texture* load(const std::string& /*path*/) override { return nullptr; }
};

void play(skeleton::SkeletonData* data) {
    skeleton::SkeletonNode* const node = skeleton::SkeletonNode::createWithData(data);
    std::vector<engine::Vec2> vertices;
    for (const skeleton::Animation& animation : data->animations) {
        node->setAnimation(0, animation.name, true);
        // The steps add up to more than one round, so a looping animation passes its end. With a
        // duration of 3 they are 0, 1 and 3, which reach the times 0, 1 and 4.
        for (const float dt : {0.0f, animation.duration / 3, animation.duration}) {
            node->update(dt);
            for (const uint16_t slot : node->getSkeleton().getPose().drawOrder) {
                // A slot can be without an attachment, and then has no vertices to compute.
                if (const skeleton::Attachment* attachment = node->getSkeleton().getAttachment(slot))
                    node->getSkeleton().computeVertices(*attachment, &vertices);
            }
        }
    }
}

}  // namespace

/// Parses the input as an atlas, a JSON skeleton or a binary skeleton, depending on its first byte.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    // The comma expression installs the sink once, as part of initializing the static.
    static const bool quiet = (engine::setLogSink([](int, const char*, const char*) {}), true);
    if (!quiet || size == 0)
        return 0;
    static EmptyPages pages;
    static skeleton::Atlas* const atlas = [] {
        auto* made = new skeleton::Atlas();
        // The only region, "a", is marked both rotated and trimmed, so its description includes
        // these optional parts.
        made->initWithText("page 9 9 page.png\nregion 0 0 9 9 a\nrotated\ntrimmed 1 1 12 12\n", "", pages);
        return made;
    }();

    // The selecting byte is not part of the content. A JSON object therefore needs a brace of its
    // own: the input {{"bones":[]} hands {"bones":[]} to the reader.
    const std::string_view content(reinterpret_cast<const char*>(bytes) + 1, size - 1);
    if (bytes[0] == 'a') {
        skeleton::Atlas* const read = new skeleton::Atlas();
        read->initWithText(content, "", pages);
        read->release();
        return 0;
    }
    skeleton::AtlasAttachmentLoader loader(atlas);
    skeleton::BinaryReader binary(loader);
    skeleton::JsonReader json(loader);
    // Any first byte other than 'a' and '{' selects the binary reader. The cast gives both
    // branches a common type.
    skeleton::SkeletonReader& reader =
        bytes[0] == '{' ? static_cast<skeleton::SkeletonReader&>(json) : binary;
    if (skeleton::SkeletonData* data = reader.read(content))
        play(data);
    engine::ReleasePool::instance().drain();
    return 0;
}
