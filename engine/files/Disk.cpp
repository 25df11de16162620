/*
 * Reads, writes and inspects files with plain POSIX calls, holding each open file in a Descriptor
 * that closes it on every way out. A read checks the opened descriptor for a regular file and then
 * loops until read() reports the end. A write loops until all bytes are taken, and succeeds only
 * if closing does too. The calls share no state, so they need no lock.
 */
#include "engine/files/Disk.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <utility>

namespace engine::disk {
namespace {

using Status = FileUtils::Status;

// Cannot be copied, because two owners would close the same number twice.
class Descriptor {
public:
    Descriptor(const char* path, int flags) : number_(::open(path, flags | O_CLOEXEC, 0644)) {}
    Descriptor(const Descriptor&) = delete;
    ~Descriptor() { close(); }
    // Returns false if the file was not open, or if the disk had no room for what was written.
    bool close() { return number_ >= 0 && ::close(std::exchange(number_, -1)) == 0; }
    bool isOpen() const { return number_ >= 0; }
    int number() const { return number_; }

private:
    // Is -1 if open() failed or after close(), so the destructor closes nothing a second time.
    int number_;
};

// Reads until the end of the file, which may grow or shrink meanwhile.
bool readAll(int descriptor, std::vector<uint8_t>* data) {
    struct stat facts;
    if (::fstat(descriptor, &facts) != 0 || !S_ISREG(facts.st_mode))
        return false;
    // The spare byte lets the last read find the end without growing the buffer.
    data->resize(static_cast<size_t>(facts.st_size) + 1);
    size_t length = 0;
    while (true) {
        const ssize_t count = ::read(descriptor, data->data() + length, data->size() - length);
        if (count < 0 && errno == EINTR)
            continue;
        if (count < 0)
            return false;
        if (count == 0)
            break;
        length += static_cast<size_t>(count);
        // A full buffer must grow, because a read into zero bytes returns 0 and would look like
        // the end. For a file of 100 bytes it starts with 101; if the file has grown to 150
        // meanwhile, it doubles to 202 and is cut to 150 after the loop.
        if (length == data->size())
            data->resize(length * 2);
    }
    data->resize(length);
    return true;
}

bool writeAll(int descriptor, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t count = ::write(descriptor, bytes.data(), bytes.size());
        if (count < 0 && errno != EINTR)
            return false;
        if (count > 0)
            bytes.remove_prefix(static_cast<size_t>(count));
    }
    return true;
}

}  // namespace

FileInfo inspect(const std::string& path) {
    struct stat facts;
    if (::stat(path.c_str(), &facts) != 0)
        return {};
    if (S_ISREG(facts.st_mode))
        return {FileInfo::Kind::File, facts.st_size};
    return {S_ISDIR(facts.st_mode) ? FileInfo::Kind::Folder : FileInfo::Kind::Other};
}

Status read(const std::string& path, std::vector<uint8_t>* data) {
    data->clear();
    const Descriptor file(path.c_str(), O_RDONLY);
    // Nothing may come between open() and this check that could change errno.
    if (!file.isOpen())
        return errno == ENOENT || errno == ENOTDIR ? Status::NotExists : Status::OpenFailed;
    if (readAll(file.number(), data))
        return Status::OK;
    data->clear();
    return Status::ReadFailed;
}

bool write(const std::string& path, std::string_view bytes) {
    Descriptor file(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC);
    return file.isOpen() && writeAll(file.number(), bytes) && file.close();
}

}  // namespace engine::disk
