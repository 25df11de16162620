#pragma once

#include <string>
#include <vector>

namespace content {

/// A plain SVG document, and the PNG file of the given width in pixels that is to be made of it.
struct RasterJob {
    std::string svg;
    int width = 0;
    std::string path;
};

/// Renders the jobs with rsvg-convert, several at a time. Each document is kept beside its picture, and a
/// picture whose document and width have not changed is not rendered again. Throws an Error if a job fails.
void rasterize(const std::vector<RasterJob>& jobs);

}  // namespace content
