#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace behaviour {

/// An open file.
class File {
public:
    virtual ~File() = default;
    virtual uint32_t GetSize() const = 0;
    /// Copies the next `count` bytes, or fewer at the end of the file. Returns 0 if the file is empty.
    virtual int Read(void* destination, uint32_t count) = 0;
};

/// Opens the files that trees are loaded from.
class FileManager {
public:
    /// Makes this the file manager that the workspace uses, until it is destroyed.
    FileManager();
    virtual ~FileManager();
    FileManager(const FileManager&) = delete;
    FileManager& operator=(const FileManager&) = delete;

    /// Returns the file, or null if it cannot be read. `path` begins with "/", followed by the tree's path.
    virtual std::unique_ptr<File> FileOpen(const std::string& path) = 0;

private:
    FileManager* previous_;
};

}  // namespace behaviour
