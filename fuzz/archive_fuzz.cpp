#include <stdlib.h>
#include <zip.h>

#include <filesystem>
#include <fstream>

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/Unzip.h"
#include "engine_ext/storage/DataSaveSpace.h"
#include "kvstore/Store.h"

namespace fs = std::filesystem;

namespace {

/// A folder in memory, deleted at exit. Archives are unpacked into a subfolder of it.
struct Folder {
    Folder() {
        engine::setLogSink([](int, const char*, const char*) {});
        if (!::mkdtemp(path.data()))
            std::abort();
        kv::initialize(path, kv::LogLevel::None);
        fs::create_directories(path + "/a/b");
    }
    ~Folder() { fs::remove_all(path); }

    std::string path = "/dev/shm/archive_fuzz-XXXXXX";
};

/// Returns a zip archive with one entry per line. The line is both the entry's name and its content.
std::string archiveOf(const std::string& lines) {
    zip_source_t* const source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_t* const archive = zip_open_from_source(source, ZIP_TRUNCATE, nullptr);
    zip_source_keep(source);
    const std::vector<std::string> names = engine::split(lines, '\n');
    for (const std::string& name : names) {
        zip_source_t* const content = zip_source_buffer(archive, name.data(), name.size(), 0);
        if (zip_file_add(archive, name.c_str(), content, 0) < 0)
            zip_source_free(content);
    }
    if (zip_close(archive) < 0)
        zip_discard(archive);
    std::string bytes;
    zip_stat_t facts;
    if (zip_source_stat(source, &facts) == 0 && zip_source_open(source) == 0) {
        bytes.resize(facts.size);
        zip_source_read(source, bytes.data(), bytes.size());
        zip_source_close(source);
    }
    zip_source_free(source);
    return bytes;
}

}  // namespace

/// Unpacks an untrusted archive, such as a house ad's or the synchronised data, and checks that nothing is
/// written outside the target folder. The first byte selects whether the rest of the input is the archive
/// itself or a list of hostile entry names, and whether it is read from a file.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const Folder folder;
    if (size == 0)
        return 0;
    const std::string input(data + 1, data + size);
    const fs::path target = folder.path + "/a/b/target";
    const std::string archive = data[0] & 1 ? archiveOf(input) : input;
    if (data[0] & 2) {
        const std::string file = folder.path + "/archive";
        std::ofstream(file, std::ios::binary) << archive;
        engine::unzipFile(file, target);
        fs::remove(file);
    } else if (engine::unzipBytes(archive, target)) {
        DataSaveSpace::canOpenIn(target, "game");
    }
    fs::remove_all(target);

    size_t found = 0;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.path))
        found += entry.exists();
    if (found != 2)
        std::abort();
    return 0;
}
