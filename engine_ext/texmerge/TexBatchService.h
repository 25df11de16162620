#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine_ext/texmerge/MergeRequests.h"
#include "engine_ext/texmerge/MergeResults.h"
#include "engine_ext/texmerge/ModArea.h"
#include "engine_ext/texmerge/ModAreaDelegate.h"
#include "engine_ext/texmerge/PickNewFontTaskManager.h"

namespace mtp {

/// Merges the images and bitmap fonts of a screen area into a few textures, and tells where they are now. A
/// finished merge is kept across restarts.
///
/// An area is merged only after its images and texts were registered. Scene files then start the merge when
/// they are read. Main thread only.
class TexBatchService : public ModAreaDelegate {
public:
    /// Returns the singleton, which is created on first use and never destroyed.
    static TexBatchService* getInstance();

    /// Returns the area with that id, which is created on first use and never destroyed.
    ModArea* getArea(const std::string& areaId);

    /// Registers a request, in place of the area's previous one. Nothing starts until it is triggered. Scene
    /// files trigger it only while the area is not merged, so a request with a higher version or with more
    /// images needs a call of requestMerge().
    void preSetMerge(const RequestMergeImage& image, const RequestMergeFont1& font);
    /// Triggers the request that is registered for the area, if there is one.
    void requestMerge(const std::string& areaId);
    /// Carries out a request as soon as possible. The area is merged again only if the request asks for
    /// something that the last merge does not have.
    void requestMerge(const RequestMergeImage& image, const RequestMergeFont1& font);

    ResponseMergeResult getMergeResult(const std::string& areaId);
    /// Returns the area's result if it uses the image file or a frame with that name, and otherwise the
    /// default result.
    ResponseMergeResult getMergeResultOfSigleImg(const std::string& areaId, const std::string& image);
    /// Looks for the reduced font that replaces `fntFile` in the area and has every character of `text`.
    ResponseMergeFntResult getMergeResultOfFnt(const std::string& areaId, const std::string& fntFile,
                                               const std::string& text);

private:
    struct MergeTaskData {
        RequestMergeImage image;
        std::vector<RequestMergeFont1::ReqFnt> fonts;
    };

    TexBatchService();

    void startNextRequest();
    void updateMergeArea();
    void endPickNewFontTask();
    void areaMergeEnded(const std::string& areaId) override;

    std::map<std::string, std::unique_ptr<ModArea>> areas_;
    /// The registered requests by area.
    std::map<std::string, MergeTaskData> preset_;
    std::deque<MergeTaskData> queue_;
    /// The request whose fonts are being made.
    std::optional<MergeTaskData> current_;
    PickNewFontTaskManager fontStage_;
    /// The areas whose pages are being packed. Their next requests wait for that, because they change files
    /// and settings that the packing uses.
    std::set<std::string> packing_;
};

}  // namespace mtp
