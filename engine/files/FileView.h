#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>

namespace engine {

/// Shows the content of a file on the disk. Only what is looked at takes memory, however large the file is.
/// Nobody may shorten the file meanwhile.
class FileView {
public:
    /// Is empty if the file cannot be read.
    explicit FileView(const std::string& fullPath);
    ~FileView();
    FileView(const FileView&) = delete;
    FileView& operator=(const FileView&) = delete;

    std::span<const uint8_t> bytes() const { return {data_, size_}; }

private:
    const uint8_t* data_ = nullptr;
    size_t size_ = 0;
};

}  // namespace engine
