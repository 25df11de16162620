/*
 * Creates a uniquely named folder, reads and writes files below it, and removes it at the end.
 */
#include "tests/tools/TemporaryFolder.h"

#include <stdlib.h>

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <system_error>

namespace fs = std::filesystem;

TemporaryFolder::TemporaryFolder() : path_(fs::absolute(fs::temp_directory_path()) / "brisvale-XXXXXX") {
    // mkdtemp() replaces the six X's in place and needs them at the very end of the string, so the
    // slash is added only afterwards.
    if (!::mkdtemp(path_.data()))
        throw std::system_error(errno, std::generic_category(), "cannot create " + path_);
    path_ += '/';
}

TemporaryFolder::~TemporaryFolder() {
    // A background thread that deletes files in the folder at the same time makes an attempt fail.
    constexpr int maxAttempts = 100;
    // The error_code overload reports failure without throwing, as a destructor must not throw.
    // After 100 failed attempts the folder is left behind.
    for (int attempt = 0; attempt < maxAttempts; attempt++) {
        std::error_code error;
        fs::remove_all(path_, error);
        if (!error)
            return;
    }
}

std::string TemporaryFolder::write(const std::string& name, std::string_view bytes) const {
    // Joining with an absolute `name` drops the left side, which is why absolute paths work too.
    const fs::path file = fs::path(path_) / name;
    fs::create_directories(file.parent_path());
    std::ofstream out(file, std::ios::binary);
    // Without the flush, an error could surface only when the stream closes, unnoticed.
    if (!(out << bytes << std::flush))
        throw std::runtime_error("cannot write " + file.string());
    return file;
}

std::string TemporaryFolder::read(const std::string& name) const {
    const fs::path file = fs::path(path_) / name;
    const std::ifstream in(file, std::ios::binary);
    if (!in)
        throw std::runtime_error("cannot read " + file.string());
    std::ostringstream content;
    content << in.rdbuf();
    return content.str();
}

std::string TemporaryFolder::makeFolder(const std::string& name) const {
    // The empty last part makes the path end in "/".
    const fs::path folder = fs::path(path_) / name / "";
    fs::create_directories(folder);
    return folder;
}
