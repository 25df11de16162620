/*
 * Packs a folder into a zip archive held in memory, unpacks such an archive, and builds the
 * storage paths from one root. compress_folder_to_string walks the folder, hands what it keeps to
 * addEntry, closes the archive and lets contentOf read the finished bytes back from the memory
 * source. libzip's reference counts decide who frees what, so the order of opening, keeping,
 * closing and releasing matters.
 */
#include "engine_ext/storage/Utils.h"

#include <zip.h>

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <tuple>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Unzip.h"
#include "engine/files/ZipError.h"

namespace fs = std::filesystem;

namespace {

// One deleter serves both handles. An archive that was not closed is discarded, so an exception
// during packing writes nothing and leaks nothing.
struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
};
using Archive = std::unique_ptr<zip_t, Discard>;
using Source = std::unique_ptr<zip_source_t, Discard>;

// The path has no trailing separator, and neither have the getters' results, so a caller must add
// one before appending a name.
fs::path rootFolder() {
    return fs::path(engine::FileUtils::getInstance()->getOriginWritablePath()) / "_game_data";
}

void addEntry(zip_t* archive, const fs::directory_entry& entry, const std::string& name) {
    if (entry.is_directory()) {
        if (zip_dir_add(archive, name.c_str(), ZIP_FL_ENC_UTF_8) < 0)
            throw std::runtime_error(std::string("Failed to add directory to zip: ") + zip_strerror(archive));
        return;
    }
    // Start 0 and length -1 mean the whole file. libzip reads it only when the archive is closed,
    // so the file must stay in place until then.
    Source content(zip_source_file(archive, entry.path().c_str(), 0, -1));
    if (!content || zip_file_add(archive, name.c_str(), content.get(), ZIP_FL_ENC_UTF_8) < 0)
        throw std::runtime_error(std::string("Failed to add file to zip: ") + zip_strerror(archive));
    std::ignore = content.release();  // The archive owns it now.
}

// Returns an empty string on any failure; only the log tells the cases apart. The source must
// already hold the committed archive, so this comes after zip_close.
std::string contentOf(zip_source_t* source) {
    zip_stat_t facts;
    // `facts.size` has a meaning only if its flag is set in `valid`.
    if (zip_source_stat(source, &facts) < 0 || !(facts.valid & ZIP_STAT_SIZE)) {
        engine::log("Error getting zip source size");
        return {};
    }
    if (zip_source_open(source) < 0) {
        engine::log("Error opening zip source");
        return {};
    }
    std::string content(facts.size, '\0');
    const zip_int64_t length = zip_source_read(source, content.data(), content.size());
    zip_source_close(source);
    // A short read counts as a failure, because a truncated archive would be useless to the
    // receiver.
    if (length < 0 || static_cast<size_t>(length) != content.size()) {
        engine::log("Error reading zip data");
        return {};
    }
    return content;
}

}  // namespace

std::string Utils::getRootDir() {
    return rootFolder();
}

std::string Utils::getSyncDir() {
    return rootFolder() / "sync";
}

std::string Utils::getLocalDir() {
    return rootFolder() / "local";
}

std::string Utils::getSyncTempDir() {
    return rootFolder() / "tempSync";
}

std::string Utils::getDropedDir() {
    return rootFolder() / "droped";
}

std::string Utils::compress_folder_to_string(const std::string& folder,
                                             const std::set<std::string>& excludedNames) {
    engine::ZipError error;
    Source source(zip_source_buffer_create(nullptr, 0, 0, error.get()));
    if (!source)
        throw std::runtime_error("Failed to create memory zip source: " + error.text());
    // On success the archive takes over the reference that `source` holds; on failure `source`
    // still has to free it. That is why the extra reference is added only after the check.
    Archive archive(zip_open_from_source(source.get(), ZIP_TRUNCATE, error.get()));
    if (!archive) {
        engine::log("Error creating zip archive: %s", error.text().c_str());
        throw std::runtime_error("Failed to open zip from memory source: " + error.text());
    }
    zip_source_keep(source.get());  // Add a reference, so that `source` outlives the archive.

    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        // Exclusion applies to files only: a folder with an excluded name is still packed, with
        // its content. Excluding "a.txt" skips both "a.txt" and "x/a.txt".
        const bool isPacked = entry.is_directory() ||
                              (entry.is_regular_file() && !excludedNames.contains(entry.path().filename()));
        // Entries are named relative to the folder: "/data/s/x/b.txt" in "/data/s" becomes
        // "x/b.txt".
        if (isPacked)
            addEntry(archive.get(), entry, entry.path().lexically_relative(folder));
    }
    // After a failure the archive still exists, and `archive` discards it on return.
    if (zip_close(archive.get()) < 0) {
        engine::log("Error closing zip archive: %s", zip_strerror(archive.get()));
        return {};
    }
    std::ignore = archive.release();  // Closing has freed it.
    return contentOf(source.get());
}

bool Utils::extract_zip_from_string(std::string_view archive, const std::string& folder) {
    return engine::unzipBytes(archive, folder);
}
