#pragma once

#include <string>

#include "engine_ext/texmerge/MergeResults.h"

namespace mtp {

/// Merges the images and bitmap fonts of a screen area into a few textures. Merging is currently disabled:
/// every area keeps its original textures, and a notice is logged once.
class TexBatchService {
public:
    /// Returns the singleton, which is created on first use and never destroyed.
    static TexBatchService* getInstance();

    ResponseMergeResult getMergeResult(const std::string& areaId) const;
    void requestMerge(const std::string& areaId);
    /// Returns the merged font that replaces `fontFile` in the area and contains every character of `text`.
    /// While merging is disabled, it is never usable.
    ResponseMergeFntResult getMergeResultOfFnt(const std::string& areaId, const std::string& fontFile,
                                               const std::string& text) const;

private:
    TexBatchService();
};

}  // namespace mtp
