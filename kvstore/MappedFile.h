#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>

namespace kv {

/// A file whose bytes are memory. What was written there outlives the process, however it ends.
class MappedFile {
public:
    /// Opens the file, or makes an empty one. Null when that fails, or when another process has it open.
    static std::unique_ptr<MappedFile> open(const std::string& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;

    /// Valid until the next reserve().
    std::span<std::byte> bytes() const { return {data_, size_}; }

    /// Makes the first `size` bytes safe to write to: enlarges the file with zeros and claims its disk space.
    /// False, with the old bytes still there, when the disk has no room.
    bool reserve(size_t size);

    /// Returns when all written bytes are on the disk.
    bool sync();

private:
    explicit MappedFile(int file) : file_(file) {}
    bool map(size_t size);

    int file_;
    std::byte* data_ = nullptr;
    size_t size_ = 0;
};

}  // namespace kv
