#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>

namespace kv {

/// A memory-mapped file. Bytes written to the mapping survive the process, even if it crashes or is killed.
class MappedFile {
public:
    /// Opens and locks the file, creating an empty one if necessary. Returns null on failure, or if another
    /// process still has the file open after about a second of retries.
    static std::unique_ptr<MappedFile> open(const std::string& path);
    ~MappedFile();
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;

    /// Returns the mapped bytes. The span is valid until the next reserve().
    std::span<std::byte> bytes() const { return {data_, size_}; }

    /// Makes the first `size` bytes safe to write to, by extending the file with zeros and allocating its
    /// disk space. Returns false, leaving the file as it was, if the disk is full.
    bool reserve(size_t size);

    /// Blocks until all written bytes are on the disk. Returns false on failure.
    bool sync();

private:
    explicit MappedFile(int file) : file_(file) {}
    bool map(size_t size);

    int file_;
    std::byte* data_ = nullptr;
    size_t size_ = 0;
};

}  // namespace kv
