#include "kvstore/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>

namespace kv {

std::unique_ptr<MappedFile> MappedFile::open(const std::string& path) {
    const int file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (file < 0) {
        return nullptr;
    }
    std::unique_ptr<MappedFile> mapped(new MappedFile(file));
    struct stat status;
    if (fstat(file, &status) != 0 || !S_ISREG(status.st_mode) ||
        !mapped->map(static_cast<size_t>(status.st_size))) {
        return nullptr;
    }
    return mapped;
}

MappedFile::~MappedFile() {
    if (data_) {
        munmap(data_, size_);
    }
    close(file_);
}

bool MappedFile::reserve(size_t size) {
    // Without the claim a full disk would show as a fatal signal at some later write.
    int error = 0;
    do {
        error = posix_fallocate(file_, 0, static_cast<off_t>(std::max(size, size_)));
    } while (error == EINTR);
    return error == 0 && (size <= size_ || map(size));
}

bool MappedFile::sync() {
    return !data_ || msync(data_, size_, MS_SYNC) == 0;
}

bool MappedFile::map(size_t size) {
    if (size == size_) {
        return true;
    }
    void* data = data_ ? mremap(data_, size_, size, MREMAP_MAYMOVE)
                       : mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file_, 0);
    if (data == MAP_FAILED) {
        return false;
    }
    data_ = static_cast<std::byte*>(data);
    size_ = size;
    return true;
}

}  // namespace kv
