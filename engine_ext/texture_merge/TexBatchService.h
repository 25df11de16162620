#pragma once

#include <set>
#include <string>

namespace mtp {

/// Merges the pictures and bitmap fonts of a screen area into few textures. It is switched off: every area
/// keeps the pictures that it came with, and the log says so once.
class TexBatchService {
public:
    enum class MergeState { Waiting = 0, Ready = 1, Off = 2 };

    struct MergeResult {
        MergeState state = MergeState::Off;
        float scale = 1;
        /// The sheets of the merged textures.
        std::set<std::string> plists;
    };

    struct FontMergeResult {
        bool isMerged = false;
        std::string fontFile;
    };

    /// Made on first use and never destroyed.
    static TexBatchService* getInstance();

    MergeResult getMergeResult(const std::string& areaId) const;
    void requestMerge(const std::string& areaId);
    /// The font file that replaces `fontFile` in the area and has every character of `text`.
    FontMergeResult getMergeResultOfFnt(const std::string& areaId, const std::string& fontFile,
                                        const std::string& text) const;

private:
    TexBatchService();
};

}  // namespace mtp
