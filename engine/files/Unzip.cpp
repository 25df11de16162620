#include "engine/files/Unzip.h"

#include <zip.h>

#include <algorithm>
#include <array>
#include <climits>
#include <filesystem>
#include <fstream>
#include <memory>
#include <vector>

#include "engine/base/Log.h"
#include "engine/files/DiskSpace.h"
#include "engine/files/ZipDirectory.h"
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

// A download of a few megabytes could fill the disk or the memory otherwise. All of the game's assets are
// 20 MB in 700 files, so no patch or house ad comes near.
constexpr uint64_t largestArchive = 100 << 20;
constexpr int mostEntries = 10'000;
// What a folder or an empty file takes on the disk.
constexpr uint64_t bytesPerPath = 4096;

/// Returns whether an entry with this name stays inside the destination folder.
bool isSafe(std::string_view name) {
    const fs::path path = name;
    return !name.empty() && name.size() < PATH_MAX && path.is_relative() &&
           std::find(path.begin(), path.end(), "..") == path.end();
}

/// Unpacks one archive into one folder.
class Unpacking {
public:
    Unpacking(zip_t* archive, const std::string& folder) : archive_(archive), folder_(folder) {
        std::error_code failure;
        fs::create_directories(folder_, failure);
    }

    /// Unpacks at most so many bytes. Must be called once.
    bool run(uint64_t mostBytes) {
        mostBytes_ = mostBytes;
        // Otherwise, earlier files would be replaced before the disk turns out to be too small.
        if (const uint64_t stated = countStatedBytes();
            stated > std::min(mostBytes_, getFreeSpace(folder_))) {
            bytes_ = stated;
            logTooLarge();
            return false;
        }
        const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(archive_, 0));
        for (zip_uint64_t i = 0; i < count; i++) {
            if (extractEntry(i))
                continue;
            if (isTooLarge()) {
                logTooLarge();
                removeUnpacked();
            }
            return false;
        }
        return true;
    }

    /// Returns what has come out, or what would have if that is too much.
    uint64_t countBytes() const { return bytes_; }

private:
    /// Returns what all entries take on the disk, by what the archive says about their size. That may be
    /// wrong.
    uint64_t countStatedBytes() const {
        uint64_t bytes = 0;
        zip_stat_t entry = {};
        for (zip_uint64_t i = 0; zip_stat_index(archive_, i, 0, &entry) == 0; i++)
            bytes += entry.size + bytesPerPath;
        return bytes;
    }

    static void logTooLarge() { log("Refused a zip archive that unpacks to too many bytes"); }

    bool isTooLarge() const { return bytes_ > mostBytes_; }

    bool extractEntry(zip_uint64_t index) {
        const char* const name = zip_get_name(archive_, index, 0);
        if (!name) {
            log("Error getting entry name: %s", zip_strerror(archive_));
            return false;
        }
        if (!isSafe(name)) {
            log("Refused a zip entry outside its folder: %s", name);
            return false;
        }
        const fs::path path = name;
        const bool isFolder = !path.has_filename();
        createFolders(isFolder ? path : path.parent_path());
        if (!isFolder)
            bytes_ += bytesPerPath;
        if (isTooLarge())
            return false;
        std::error_code error;
        return isFolder ? fs::is_directory(folder_ / path, error) : extractFile(index, folder_ / path);
    }

    /// Creates a folder and those above it, as far as they are missing.
    void createFolders(const fs::path& path) {
        std::error_code error;
        if (fs::is_directory(folder_ / path, error))
            return;
        fs::path folder = folder_;
        for (const fs::path& name : path) {
            if (!fs::create_directory(folder /= name, error))
                continue;
            unpacked_.push_back(folder);
            bytes_ += bytesPerPath;
        }
    }

    bool extractFile(zip_uint64_t index, const fs::path& target) {
        const ArchivedFile file(zip_fopen_index(archive_, index, 0));
        if (!file) {
            log("Error opening zip file: %s", zip_strerror(archive_));
            return false;
        }
        // An earlier version of the file stays if the new one is damaged or finds the disk full.
        const fs::path unfinished = target.string() + ".tmp";
        std::error_code error;
        if (writeContent(file.get(), unfinished)) {
            fs::rename(unfinished, target, error);
            if (!error) {
                unpacked_.push_back(target);
                return true;
            }
            log("Error replacing output file: \"%s\"", target.c_str());
        }
        fs::remove(unfinished, error);
        return false;
    }

    bool writeContent(zip_file_t* file, const fs::path& target) {
        std::ofstream output(target, std::ios::binary | std::ios::trunc);
        if (!output) {
            log("Error opening output file: \"%s\"", target.c_str());
            return false;
        }
        std::array<char, 8192> chunk;
        zip_int64_t length;
        // The library compares the checksum only when it reaches the end.
        while ((length = zip_fread(file, chunk.data(), chunk.size())) > 0 && output) {
            // The size that the archive states may be wrong.
            bytes_ += static_cast<uint64_t>(length);
            if (isTooLarge())
                return false;
            output.write(chunk.data(), length);
        }
        if (length < 0) {
            log("Error reading zip file: %s", zip_file_strerror(file));
            return false;
        }
        output.close();
        if (!output)
            log("Error writing output file: \"%s\"", target.c_str());
        return output.good();
    }

    void removeUnpacked() const {
        std::error_code error;
        for (auto path = unpacked_.rbegin(); path != unpacked_.rend(); ++path)
            fs::remove(*path, error);
    }

    zip_t* const archive_;
    const fs::path folder_;
    uint64_t mostBytes_ = 0;
    uint64_t bytes_ = 0;
    std::vector<std::string> unpacked_;  ///< the files and new folders, in this order
};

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

bool unzipFile(const std::string& archivePath, const std::string& folder, const std::string& password,
               uint64_t* room) {
    if (hasMoreZipEntries(archivePath, mostEntries)) {
        log("Refused a zip archive with more than %d entries", mostEntries);
        return false;
    }
    ZipError error;
    const Archive archive =
        openSource(zip_source_file_create(archivePath.c_str(), 0, -1, error.get()), &error);
    if (!archive)
        return false;
    if (!password.empty())
        zip_set_default_password(archive.get(), password.c_str());
    uint64_t roomOfArchive = largestArchive;
    if (!room)
        room = &roomOfArchive;
    Unpacking unpacking(archive.get(), folder);
    const bool isUnpacked = unpacking.run(std::min(*room, getSpareSpace(folder)));
    *room -= std::min(*room, unpacking.countBytes());
    return isUnpacked;
}

bool unzipBytes(std::string_view archiveBytes, const std::string& folder) {
    ZipError error;
    const Archive archive = openSource(
        zip_source_buffer_create(archiveBytes.data(), archiveBytes.size(), 0, error.get()), &error);
    return archive && Unpacking(archive.get(), folder).run(UINT64_MAX);
}

}  // namespace engine
