#include "kvstore/MappedFile.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <tuple>

namespace kv {
namespace {

// Returns true if `path` still refers to the open file. The process that held the lock may have replaced it.
bool isStillAt(const std::string& path, int file) {
    struct stat open;
    struct stat named;
    return fstat(file, &open) == 0 && stat(path.c_str(), &named) == 0 && open.st_dev == named.st_dev &&
           open.st_ino == named.st_ino;
}

// Opens the file with an exclusive lock that lasts until it is closed. Returns the descriptor, or
// -1 on failure.
int openAlone(const std::string& path) {
    // Retry, because a process that is being killed keeps its locks for a moment.
    constexpr int attempts = 100;
    constexpr useconds_t pauseMicroseconds = 10'000;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const int file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (file < 0)
            return -1;
        // Some file systems don't support locks, so only EWOULDBLOCK counts as a conflict.
        const bool isTaken = flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
        if (!isTaken && isStillAt(path, file))
            return file;
        close(file);
        usleep(pauseMicroseconds);
    }
    return -1;
}

}  // namespace

std::unique_ptr<MappedFile> MappedFile::open(const std::string& path) {
    const int file = openAlone(path);
    if (file < 0)
        return nullptr;
    std::unique_ptr<MappedFile> mapped(new MappedFile(file));
    struct stat status;
    if (fstat(file, &status) != 0 || !S_ISREG(status.st_mode) ||
        !mapped->map(static_cast<size_t>(status.st_size))) {
        return nullptr;
    }
    return mapped;
}

MappedFile::~MappedFile() {
    if (data_)
        munmap(data_, size_);
    close(file_);
}

bool MappedFile::reserve(size_t size) {
    // Allocate the disk space now; otherwise a full disk would raise a fatal signal on some later write.
    int error = 0;
    do {
        error = posix_fallocate(file_, 0, static_cast<off_t>(size));
    } while (error == EINTR);
    if (error == 0 && (size <= size_ || map(size)))
        return true;
    // A file system may have given the file all that was left of the disk before it failed.
    std::ignore = ftruncate(file_, static_cast<off_t>(size_));
    return false;
}

bool MappedFile::sync() {
    return !data_ || msync(data_, size_, MS_SYNC) == 0;
}

bool MappedFile::map(size_t size) {
    if (size == size_)
        return true;
    void* data = data_ ? mremap(data_, size_, size, MREMAP_MAYMOVE)
                       : mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file_, 0);
    if (data == MAP_FAILED)
        return false;
    data_ = static_cast<std::byte*>(data);
    size_ = size;
    return true;
}

}  // namespace kv
