/*
 * Builds a zip archive in memory with libzip: the entries are added one by one, closing the
 * archive writes them into a buffer, and the buffer is then read back as a string.
 */
#include "tests/tools/ZipFile.h"

#include <zip.h>

#include <stdexcept>

std::string makeZip(const std::vector<std::pair<std::string, std::string>>& files,
                    const std::string& password) {
    const auto check = [](bool succeeded) {
        if (!succeeded)
            throw std::runtime_error("The zip archive cannot be written.");
    };
    zip_source_t* const memory = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    zip_t* const archive = zip_open_from_source(memory, ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    check(archive);
    for (const auto& [name, content] : files) {
        // The source points at the caller's string without copying it; libzip reads it in
        // zip_close, so files must stay unchanged until then.
        zip_source_t* const source = zip_source_buffer(archive, content.data(), content.size(), 0);
        const zip_int64_t index = zip_file_add(archive, name.c_str(), source, ZIP_FL_ENC_UTF_8);
        check(index >= 0);
        // Preparing to compress takes the sanitizers half a millisecond for each file.
        if (content.empty())
            check(zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0) == 0);
        if (!password.empty())
            check(zip_file_set_encryption(archive, static_cast<zip_uint64_t>(index), ZIP_EM_AES_256,
                                          password.c_str()) == 0);
    }
    // zip_close releases the archive's reference to the buffer, so a second one is taken here and
    // given back by zip_source_free.
    zip_source_keep(memory);
    check(zip_close(archive) == 0);

    zip_stat_t info;
    check(zip_source_stat(memory, &info) == 0 && zip_source_open(memory) == 0);
    std::string bytes(info.size, '\0');
    check(zip_source_read(memory, bytes.data(), bytes.size()) == static_cast<zip_int64_t>(bytes.size()));
    zip_source_close(memory);
    zip_source_free(memory);
    return bytes;
}
