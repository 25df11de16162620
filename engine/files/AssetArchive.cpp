/*
 * Reads packaged files from a zip archive through libzip. Opening walks the archive's directory
 * once and indexes the files and their folders; the index does not change afterwards, so inspect()
 * needs no lock. read() finds the entry in the index, then locks the archive while it unpacks and
 * verifies the content.
 */
#include "engine/files/AssetArchive.h"

#include <zip.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/LogOnce.h"

namespace engine {
namespace {

using Status = FileUtils::Status;

// The text belongs to the error object, so it is copied before zip_error_fini() frees it.
std::string describeError(int code) {
    zip_error_t error;
    zip_error_init_with_code(&error, code);
    const std::string text = zip_error_strerror(&error);
    zip_error_fini(&error);
    return text;
}

// Reads until the library reports the end, because only then does it compare the checksum. The buffer grows
// step by step, since a damaged archive may claim any size.
bool readAll(zip_file_t* file, size_t claimedSize, std::vector<uint8_t>* data) {
    constexpr size_t largestStep = 4 << 20;
    size_t length = 0;
    while (length <= claimedSize) {
        // The extra byte lets the loop see the end. With 10 claimed bytes the buffer has 11: the
        // first read may return 10, and the next asks for 1 more and gets 0, which confirms the
        // size. If it gets a byte instead, the length becomes 11 and the loop ends in failure.
        data->resize(length + std::min(claimedSize - length, largestStep) + 1);
        const zip_int64_t count = zip_fread(file, data->data() + length, data->size() - length);
        if (count <= 0) {
            data->resize(length);
            return count == 0 && length == claimedSize;
        }
        length += static_cast<size_t>(count);
    }
    return false;
}

}  // namespace

std::unique_ptr<AssetArchive> AssetArchive::open(const std::string& path) {
    int error = 0;
    zip_t* const archive = zip_open(path.c_str(), ZIP_RDONLY, &error);
    if (!archive) {
        log("files: the archive \"%s\" cannot be opened: %s", path.c_str(), describeError(error).c_str());
        return nullptr;
    }
    // The object owns the archive from here on, so the early return below closes it too.
    std::unique_ptr<AssetArchive> assets(new AssetArchive(archive));
    if (assets->entries_.empty()) {
        log("files: the archive \"%s\" has no folder \"assets/\"", path.c_str());
        return nullptr;
    }
    return assets;
}

AssetArchive::AssetArchive(zip* archive) : archive_(archive) {
    const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive, 0));
    for (zip_uint64_t index = 0; index < count; index++) {
        zip_stat_t stored;
        if (zip_stat_index(archive, index, ZIP_FL_ENC_RAW, &stored) != 0)
            continue;
        const std::string_view path = stored.name;
        if (!path.starts_with(FileUtils::packagePrefix))
            continue;
        const std::string name(path.substr(FileUtils::packagePrefix.size()));
        addFoldersOf(name);
        // A path that ends in a slash is a folder, which addFoldersOf() has just indexed.
        if (!path.ends_with('/'))
            entries_[name] = {{FileInfo::Kind::File, static_cast<int64_t>(stored.size), stored.crc}, index};
    }
}

AssetArchive::~AssetArchive() {
    zip_discard(archive_);
}

// An APK lists only files, so the folders are derived from their names. Each is indexed with and without its
// trailing slash.
void AssetArchive::addFoldersOf(const std::string& name) {
    const Entry folder{{FileInfo::Kind::Folder}};
    // The root makes the index non-empty as soon as one path has the prefix, which is what open()
    // tests.
    entries_.try_emplace("", folder);
    // For "a/b/c.png" this adds "a", "a/", "a/b" and "a/b/".
    for (size_t slash = name.find('/'); slash != std::string::npos; slash = name.find('/', slash + 1)) {
        entries_.try_emplace(name.substr(0, slash), folder);
        entries_.try_emplace(name.substr(0, slash + 1), folder);
    }
}

FileInfo AssetArchive::inspect(const std::string& name) const {
    const auto found = entries_.find(name);
    return found == entries_.end() ? FileInfo() : found->second.info;
}

Status AssetArchive::read(const std::string& name, std::vector<uint8_t>* data) const {
    data->clear();
    const auto found = entries_.find(name);
    if (found == entries_.end())
        return Status::NotExists;
    const Entry& entry = found->second;
    if (entry.info.kind != FileInfo::Kind::File)
        return Status::ReadFailed;

    // Declared before `file`, so the file is closed before the mutex is released.
    const std::lock_guard lock(mutex_);
    const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(zip_fopen_index(archive_, entry.index, 0),
                                                                 zip_fclose);
    if (file && readAll(file.get(), static_cast<size_t>(entry.info.size), data))
        return Status::OK;
    logOnce("files: \"%s\" cannot be read from the archive: %s", name.c_str(),
            file ? zip_file_strerror(file.get()) : zip_strerror(archive_));
    data->clear();
    return file ? Status::ReadFailed : Status::OpenFailed;
}

}  // namespace engine
