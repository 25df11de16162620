#pragma once

#include <string>

#include "engine/base/RefPtr.h"
#include "skeleton/Atlas.h"

namespace skeleton {

/// Where skeleton data gets its pictures from while it is read.
class AttachmentLoader {
public:
    struct Picture {
        const AtlasPage* page = nullptr;
        const AtlasRegion* region = nullptr;
    };

    virtual ~AttachmentLoader() = default;

    /// Both null when there is no such picture. Valid while the loader lives.
    virtual Picture findPicture(const std::string& name) = 0;
};

/// Takes the pictures from an atlas, which it keeps alive.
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
