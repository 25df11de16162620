#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "skeleton/Atlas.h"

namespace skeleton {

/// Supplies the images for attachments while skeleton data is being loaded.
class AttachmentLoader {
public:
    struct Picture {
        const AtlasPage* page = nullptr;
        const AtlasRegion* region = nullptr;
    };

    virtual ~AttachmentLoader() = default;

    /// Returns the page and region of the named image, or two null pointers if there is no such image. The
    /// pointers are valid for the loader's lifetime.
    virtual Picture findPicture(const std::string& name) = 0;
};

/// Supplies images from an atlas, which it retains.
class AtlasAttachmentLoader : public AttachmentLoader {
public:
    explicit AtlasAttachmentLoader(Atlas* atlas) : atlas_(atlas) {}

    Picture findPicture(const std::string& name) override {
        const AtlasRegion* region = atlas_ ? atlas_->findRegion(name) : nullptr;
        return region ? Picture{&atlas_->getPageOf(*region), region} : Picture{};
    }

private:
    engine::RefPtr<Atlas> atlas_;
};

}  // namespace skeleton
