/*
 * Writes each upload into a buffer not yet used this frame, taken from one of three pools that
 * beginFrame() rotates.
 */
#include "engine/render/StreamBuffers.h"

#include <bit>

#include "engine/render/Gl.h"

namespace engine {

void StreamBuffers::upload(const void* bytes, size_t length) {
    std::vector<Buffer>& buffers = frames_[frame_];
    if (used_ == buffers.size())
        gl::GenBuffers(1, &buffers.emplace_back().name);
    Buffer& buffer = buffers[used_++];

    gl::BindBuffer(target_, buffer.name);
    if (buffer.capacity < length) {
        // Capacities are powers of two, so 5000 bytes reserve 8192 and a later upload of 6000 to
        // this buffer fits without reallocation.
        buffer.capacity = std::bit_ceil(length);
        gl::BufferData(target_, static_cast<GLsizeiptr>(buffer.capacity), nullptr, GL_STREAM_DRAW);
    }
    gl::BufferSubData(target_, 0, static_cast<GLsizeiptr>(length), bytes);
}

void StreamBuffers::beginFrame() {
    frame_ = (frame_ + 1) % frames_.size();
    used_ = 0;
}

void StreamBuffers::forget() {
    for (std::vector<Buffer>& buffers : frames_)
        buffers.clear();
    used_ = 0;
}

}  // namespace engine
