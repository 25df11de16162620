#include "engine/files/Unzip.h"

#include <zip.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <memory>

#include "engine/base/Log.h"
#include "engine/files/ZipError.h"

namespace fs = std::filesystem;

namespace engine {
namespace {

struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
};
using Archive = std::unique_ptr<zip_t, Discard>;
using ArchivedFile = std::unique_ptr<zip_file_t, Discard>;

/// Returns whether an entry with this name stays inside the destination folder.
bool isSafe(std::string_view name) {
    constexpr size_t longestName = 1023;
    const fs::path path = name;
    return !name.empty() && name.size() <= longestName && path.is_relative() &&
           std::find(path.begin(), path.end(), "..") == path.end();
}

bool extractFile(zip_t* archive, zip_uint64_t index, const fs::path& target) {
    const ArchivedFile file(zip_fopen_index(archive, index, 0));
    if (!file) {
        log("Error opening zip file: %s", zip_strerror(archive));
        return false;
    }
    std::ofstream output(target, std::ios::binary | std::ios::trunc);
    if (!output) {
        log("Error opening output file: \"%s\"", target.c_str());
        return false;
    }
    std::array<char, 8192> chunk;
    zip_int64_t length;
    // The library compares the checksum only when it reaches the end.
    while ((length = zip_fread(file.get(), chunk.data(), chunk.size())) > 0 && output)
        output.write(chunk.data(), length);
    if (length < 0) {
        log("Error reading zip file: %s", zip_file_strerror(file.get()));
        return false;
    }
    output.close();
    if (!output)
        log("Error writing output file: \"%s\"", target.c_str());
    return output.good();
}

bool extractEntry(zip_t* archive, zip_uint64_t index, const fs::path& folder) {
    const char* const name = zip_get_name(archive, index, 0);
    if (!name) {
        log("Error getting entry name: %s", zip_strerror(archive));
        return false;
    }
    if (!isSafe(name)) {
        log("Refused a zip entry outside its folder: %s", name);
        return false;
    }
    const fs::path target = folder / name;
    const bool isFolder = std::string_view(name).ends_with('/');
    std::error_code error;
    fs::create_directories(isFolder ? target : target.parent_path(), error);
    return isFolder ? fs::is_directory(target, error) : extractFile(archive, index, target);
}

bool extractAll(zip_t* archive, const std::string& folder) {
    std::error_code failure;
    fs::create_directories(folder, failure);
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    for (zip_int64_t i = 0; i < count; i++) {
        if (!extractEntry(archive, static_cast<zip_uint64_t>(i), folder))
            return false;
    }
    return true;
}

/// Opens an archive and takes over its source.
Archive openSource(zip_source_t* source, ZipError* error) {
    if (!source) {
        log("Error creating zip source: %s", error->text().c_str());
        return nullptr;
    }
    Archive archive(zip_open_from_source(source, ZIP_RDONLY, error->get()));
    if (!archive) {
        log("Error opening zip archive: %s", error->text().c_str());
        zip_source_free(source);
    }
    return archive;
}

}  // namespace

bool unzipFile(const std::string& archivePath, const std::string& folder, const std::string& password) {
    ZipError error;
    const Archive archive =
        openSource(zip_source_file_create(archivePath.c_str(), 0, -1, error.get()), &error);
    if (!archive)
        return false;
    if (!password.empty())
        zip_set_default_password(archive.get(), password.c_str());
    return extractAll(archive.get(), folder);
}

bool unzipBytes(std::string_view archiveBytes, const std::string& folder) {
    ZipError error;
    const Archive archive = openSource(
        zip_source_buffer_create(archiveBytes.data(), archiveBytes.size(), 0, error.get()), &error);
    return archive && extractAll(archive.get(), folder);
}

}  // namespace engine
