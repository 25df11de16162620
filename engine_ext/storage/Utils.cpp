#include "engine_ext/storage/Utils.h"

#include <zip.h>

#include <array>
#include <filesystem>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <tuple>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace fs = std::filesystem;

namespace {

struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_source_t* source) const { zip_source_free(source); }
    void operator()(zip_file_t* file) const { zip_fclose(file); }
};
using Archive = std::unique_ptr<zip_t, Discard>;
using Source = std::unique_ptr<zip_source_t, Discard>;
using ArchivedFile = std::unique_ptr<zip_file_t, Discard>;

/// Owns a zip_error_t, in which a libzip call describes its failure.
class ZipError {
public:
    ZipError() { zip_error_init(&error_); }
    ZipError(const ZipError&) = delete;
    ~ZipError() { zip_error_fini(&error_); }
    zip_error_t* get() { return &error_; }
    std::string text() { return zip_error_strerror(&error_); }

private:
    zip_error_t error_;
};

fs::path rootFolder() {
    return fs::path(engine::FileUtils::getInstance()->getOriginWritablePath()) / "_game_data";
}

void addEntry(zip_t* archive, const fs::directory_entry& entry, const std::string& name) {
    if (entry.is_directory()) {
        if (zip_dir_add(archive, name.c_str(), ZIP_FL_ENC_UTF_8) < 0)
            throw std::runtime_error(std::string("Failed to add directory to zip: ") + zip_strerror(archive));
        return;
    }
    Source content(zip_source_file(archive, entry.path().c_str(), 0, -1));
    if (!content || zip_file_add(archive, name.c_str(), content.get(), ZIP_FL_ENC_UTF_8) < 0)
        throw std::runtime_error(std::string("Failed to add file to zip: ") + zip_strerror(archive));
    std::ignore = content.release();  // The archive owns it now.
}

std::string contentOf(zip_source_t* source) {
    zip_stat_t facts;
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
    if (length < 0 || static_cast<size_t>(length) != content.size()) {
        engine::log("Error reading zip data");
        return {};
    }
    return content;
}

/// Returns whether an entry with this name stays inside the destination folder.
bool staysInside(const fs::path& name) {
    const fs::path plain = name.lexically_normal();
    return !plain.empty() && plain.is_relative() && *plain.begin() != "..";
}

bool extractFile(zip_t* archive, zip_uint64_t index, const fs::path& target) {
    const ArchivedFile file(zip_fopen_index(archive, index, 0));
    if (!file) {
        engine::log("Error opening zip file: %s", zip_strerror(archive));
        return false;
    }
    std::ofstream output(target, std::ios::binary | std::ios::trunc);
    if (!output) {
        engine::log("Error opening output file: \"%s\"", target.c_str());
        return false;
    }
    std::array<char, 8192> chunk;
    zip_int64_t length;
    while ((length = zip_fread(file.get(), chunk.data(), chunk.size())) > 0 && output)
        output.write(chunk.data(), length);
    if (length < 0) {
        engine::log("Error reading zip file: %s", zip_file_strerror(file.get()));
        return false;
    }
    output.close();
    if (!output)
        engine::log("Error writing output file: \"%s\"", target.c_str());
    return output.good();
}

bool extractEntry(zip_t* archive, zip_uint64_t index, const fs::path& folder) {
    const char* const name = zip_get_name(archive, index, 0);
    if (!name) {
        engine::log("Error getting entry name: %s", zip_strerror(archive));
        return false;
    }
    zip_stat_t facts;
    if (zip_stat_index(archive, index, 0, &facts) < 0) {
        engine::log("Error getting stat for entry: %s", zip_strerror(archive));
        return false;
    }
    if (!staysInside(name)) {
        engine::log("Refused a zip entry outside its folder: %s", name);
        return false;
    }
    const fs::path target = folder / name;
    const bool isFolder = std::string_view(name).ends_with('/');
    std::error_code error;
    fs::create_directories(isFolder ? target : target.parent_path(), error);
    return isFolder ? fs::is_directory(target, error) : extractFile(archive, index, target);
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
    ZipError error;
    Source source(zip_source_buffer_create(nullptr, 0, 0, error.get()));
    if (!source)
        throw std::runtime_error("Failed to create memory zip source: " + error.text());
    Archive archive(zip_open_from_source(source.get(), ZIP_TRUNCATE, error.get()));
    if (!archive) {
        engine::log("Error creating zip archive: %s", error.text().c_str());
        throw std::runtime_error("Failed to open zip from memory source: " + error.text());
    }
    zip_source_keep(source.get());  // Add a reference, so that `source` outlives the archive.

    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const bool isPacked = entry.is_directory() ||
                              (entry.is_regular_file() && !excludedNames.contains(entry.path().filename()));
        if (isPacked)
            addEntry(archive.get(), entry, entry.path().lexically_relative(folder));
    }
    if (zip_close(archive.get()) < 0) {
        engine::log("Error closing zip archive: %s", zip_strerror(archive.get()));
        return {};
    }
    std::ignore = archive.release();  // Closing has freed it.
    return contentOf(source.get());
}

bool Utils::extract_zip_from_string(std::string_view bytes, const std::string& folder) {
    ZipError error;
    Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, error.get()));
    if (!source) {
        engine::log("Error creating zip source: %s", error.text().c_str());
        return false;
    }
    const Archive archive(zip_open_from_source(source.get(), ZIP_RDONLY, error.get()));
    if (!archive) {
        engine::log("Error opening zip archive: %s", error.text().c_str());
        return false;
    }
    std::ignore = source.release();  // The archive owns it now.

    std::error_code failure;
    fs::create_directories(folder, failure);
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    for (zip_int64_t i = 0; i < count; i++) {
        if (!extractEntry(archive.get(), static_cast<zip_uint64_t>(i), folder))
            return false;
    }
    return true;
}
