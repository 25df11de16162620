#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "engine_ext/texmerge/DataDefault.h"
#include "engine_ext/texmerge/MergeRequests.h"
#include "engine_ext/texmerge/ModAreaDat.h"
#include "engine_ext/texmerge/ModAreaDelegate.h"
#include "engine_ext/texmerge/TaskInterface.h"

namespace mtp {

/// A group of screens whose images are merged together. Its state is kept in the settings store.
class ModArea : public TaskInterface, public DataDefault {
public:
    /// Loads the area's stored state, and with it the merged pages. An area whose pages cannot be loaded, or
    /// whose merge was interrupted, counts as not merged. `delegate` must outlive the area.
    ModArea(const std::string& areaId, ModAreaDelegate* delegate);

    const std::string& getAreaId() const { return areaId_; }
    /// Gives the area another id, under which its next pages are saved. Its state stays under the old one.
    void setAreaId(const std::string& areaId) { areaId_ = areaId; }

    /// Returns the area's state. Whoever changes it must save it.
    ModAreaDat& getData() { return dat_; }
    const ModAreaDat& getData() const { return dat_; }
    /// Returns whether a frame of that sprite sheet, or with "" for `sheet` that image file, is one of the
    /// pictures to merge. Another one of the same name is not. The sheet may also be a page of the area.
    bool hasMerged(const std::string& name, const std::string& sheet) const;
    /// Returns whether the image file with that full path is one of them.
    bool hasMergedFile(const std::string& path) const;
    /// Finds out whether any of the merged files was replaced, if noticeReplacedFiles() was called since the
    /// last time. Then the area counts as not merged, and its fonts as not made. During a merge, this is put
    /// off.
    void checkSources();
    /// Sets the request that the next merge carries out.
    void setRequest(const RequestMergeImage& request);

    /// Saves the state after `delay` seconds, unless a save is already due.
    void saveData(float delay);
    void saveDataNoDelay();
    void toBackground() override { saveDataNoDelay(); }

    float getMergeScale() const override { return dat_.scale; }
    std::string getSaveFileNamePrefix() const override;
    void removePreloadSpriteFrame() override;
    void finishLoadMergePlist(const std::set<std::string>& pageSheets) override;
    void notifyLumoraRefreshSprite() override;
    void removeAppointedTextures(const std::set<std::string>& keys) override;
    void dealTextureSaved() override;
    void dealNotMerged() override;

private:
    void readData();
    /// Returns true if there are merged pages and all of them could be loaded.
    bool loadPages() const;
    /// Marks the reduced fonts whose files are missing or damaged as not made. Returns true if there are
    /// none.
    bool checkFonts();

    std::string areaId_;
    ModAreaDelegate* delegate_;
    ModAreaDat dat_;
    /// What countReplacements() returned when the sources were last compared.
    std::optional<unsigned> checkedReplacements_;

    // From the request that is being carried out.
    int32_t requestVersion_ = 0;
    bool removeLastMergeFrames_ = false;
    bool removeRawFrames_ = false;
};

}  // namespace mtp
