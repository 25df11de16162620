#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace engine {

/// GL buffers for what is new in every frame. One that a frame still on its way to the screen may read is
/// left alone, so that the driver neither waits nor copies, and each keeps its memory for later frames.
class StreamBuffers {
public:
    /// GL_ARRAY_BUFFER or GL_ELEMENT_ARRAY_BUFFER.
    explicit StreamBuffers(uint32_t target) : target_(target) {}

    /// Leaves a buffer bound that holds the bytes, for draw calls until the next upload.
    void upload(const void* bytes, size_t length);

    /// What was uploaded three frames ago may be overwritten from now on.
    void beginFrame();
    /// The GL context is gone, and the buffers with it.
    void forget();

private:
    struct Buffer {
        uint32_t name = 0;
        size_t capacity = 0;
    };

    uint32_t target_;
    std::array<std::vector<Buffer>, 3> frames_;
    size_t frame_ = 0;
    // Buffers of this frame that hold something.
    size_t used_ = 0;
};

}  // namespace engine
