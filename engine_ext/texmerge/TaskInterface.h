#pragma once

#include <set>
#include <string>

#include "engine/base/Trackable.h"

namespace mtp {

/// What MergeCenter packs pages for. It is asked how to pack, and then told how that has ended.
class TaskInterface : public engine::Trackable {
public:
    /// Returns the scale of the pages.
    virtual float getMergeScale() const = 0;
    /// Returns the start of the page files' names, relative to the insync path.
    virtual std::string getSaveFileNamePrefix() const = 0;
    /// Returns the largest width and height of a page.
    virtual int getTextureMaxWH() const { return 4096; }
    /// Returns true if pages are written as WebP, and false for PNG.
    virtual bool useWebpTexture() const { return true; }

    // The steps after pages were packed and saved, in the order of the calls. `pageSheets` holds the names of
    // their sprite sheets, without folders.

    /// Unloads the frames that the new pages replace.
    virtual void removePreloadSpriteFrame() = 0;
    /// The new pages are loaded.
    virtual void finishLoadMergePlist(const std::set<std::string>& pageSheets) = 0;
    /// Makes everything on screen use the new pages.
    virtual void notifyLumoraRefreshSprite() = 0;
    /// Unloads those of the given textures that are no longer used.
    virtual void removeAppointedTextures(const std::set<std::string>& keys) = 0;
    /// The merge has ended. Records its result.
    virtual void dealTextureSaved() = 0;

    /// The merge has ended without pages, because nothing could be packed or shown.
    virtual void dealNotMerged() = 0;
};

}  // namespace mtp
