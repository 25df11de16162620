#pragma once

#include <signal.h>
#include <sys/resource.h>

#include <cstddef>

/// For its lifetime, lets no file of this process grow beyond `fileSize` bytes, as if the disk were full.
/// Writing and allocating disk space fail there, in every thread. Folders and empty files can still be
/// created.
class FullDisk {
public:
    explicit FullDisk(size_t fileSize = 0) : previousHandler_(signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &previousLimit_);
        const rlimit limit = {fileSize, previousLimit_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &previousLimit_);
        signal(SIGXFSZ, previousHandler_);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    const sighandler_t previousHandler_;
    rlimit previousLimit_;
};
