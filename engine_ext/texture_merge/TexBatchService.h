#pragma once

#include <set>
#include <string>

namespace mtp {

/// Merges the images and bitmap fonts of a screen area into a few textures. Merging is currently disabled:
/// every area keeps its original textures, and a notice is logged once.
class TexBatchService {
public:
    enum class MergeState { Waiting = 0, Ready = 1, Off = 2 };

    struct MergeResult {
        MergeState state = MergeState::Off;
        float scale = 1;
        /// The sprite sheets of the merged textures.
        std::set<std::string> plists;
    };

    struct FontMergeResult {
        bool isMerged = false;
        std::string fontFile;
    };

    /// Returns the singleton, which is created on first use and never destroyed.
    static TexBatchService* getInstance();

    MergeResult getMergeResult(const std::string& areaId) const;
    void requestMerge(const std::string& areaId);
    /// Returns the merged font that replaces `fontFile` in the area and contains every character of `text`.
    /// While merging is disabled, `isMerged` is always false.
    FontMergeResult getMergeResultOfFnt(const std::string& areaId, const std::string& fontFile,
                                        const std::string& text) const;

private:
    TexBatchService();
};

}  // namespace mtp
