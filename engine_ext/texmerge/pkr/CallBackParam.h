#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/RefPtr.h"
#include "engine/base/Value.h"
#include "engine/math/Geometry.h"
#include "engine/texture/Image.h"

namespace pkr {

/// The outcome of a packing run. The lists are parallel, with one entry for each page.
struct CallBackParam {
    enum class Status : int32_t {
        /// The pages are complete, in memory and on disk. Saved follows at once.
        Ready = 0,
        Saved = 1,
        /// No input could be read, or none fits on a page. There are no pages.
        NothingPacked = 2,
        /// Only the page sizes were asked for. Saved follows at once.
        LaidOut = 4,
        /// A page or its sprite sheet could not be written.
        WriteFailed = 5,
    };

    Status status = Status::NothingPacked;
    /// The sizes in pixels, after scaling. With PackCfg::sizesOnly they are not scaled, and the other lists
    /// are empty.
    std::vector<engine::Size> pageSizes;
    /// The full paths of the sprite sheets.
    std::vector<std::string> plistFiles;
    /// The full paths of the page images.
    std::vector<std::string> imageFiles;
    /// The pixels of the pages.
    std::vector<engine::RefPtr<engine::Image>> pageBuffers;
    /// The contents of the sprite sheets.
    std::vector<engine::ValueMap> plistData;
};

}  // namespace pkr
