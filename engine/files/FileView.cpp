/*
 * Maps a file read-only for as long as the object lives; a failure at any step leaves the null
 * pointer and zero size, so the content reads as empty.
 */
#include "engine/files/FileView.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace engine {

FileView::FileView(const std::string& fullPath) {
    const int file = ::open(fullPath.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat status = {};
    // mmap() refuses a length of 0, so an empty file stays unmapped.
    if (file >= 0 && fstat(file, &status) == 0 && status.st_size > 0) {
        const auto size = static_cast<size_t>(status.st_size);
        if (void* const data = mmap(nullptr, size, PROT_READ, MAP_PRIVATE, file, 0); data != MAP_FAILED) {
            data_ = static_cast<const uint8_t*>(data);
            size_ = size;
        }
    }
    // The mapping stays valid without its descriptor.
    if (file >= 0)
        ::close(file);
}

FileView::~FileView() {
    if (data_)
        munmap(const_cast<uint8_t*>(data_), size_);
}

}  // namespace engine
