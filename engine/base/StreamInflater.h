#pragma once

#include <zlib.h>

#include <functional>
#include <string>
#include <string_view>

namespace engine {

/// Decompresses a gzip or zlib stream while it arrives. Several gzip files one after another are one content,
/// as they are for gunzip. Anything else behind the end is ignored: some servers append a line break.
class StreamInflater {
public:
    /// Takes the next part of the content. Returning false ends the decompression.
    using Receiver = std::function<bool(std::string_view part)>;

    /// With `mayLackHeader`, the stream may also be plain deflate.
    explicit StreamInflater(bool mayLackHeader = false);
    ~StreamInflater();
    StreamInflater(const StreamInflater&) = delete;
    StreamInflater& operator=(const StreamInflater&) = delete;

    /// Decompresses the next part of the stream. Returns false if it is damaged, or if `receive` does.
    bool add(std::string_view part, const Receiver& receive);

    /// Returns whether nothing is missing. An empty stream is complete.
    bool isComplete() const { return isComplete_; }

private:
    bool inflatePart(std::string_view part, const Receiver& receive);

    z_stream stream_ = {};
    const bool mayLackHeader_;
    std::string start_;  ///< the first two bytes, which tell whether it does
    bool isComplete_ = true;
};

}  // namespace engine
