#include <unistd.h>

#include <cstdint>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "kvstore/Record.h"
#include "kvstore/Store.h"

namespace {

/// A folder in memory, deleted at exit.
struct Folder {
    Folder() {
        if (!mkdtemp(path.data()))
            std::abort();
        kv::initialize(path, kv::LogLevel::None);
    }
    ~Folder() { std::filesystem::remove_all(path); }

    std::string path = "/dev/shm/kvstore_fuzz-XXXXXX";
};

/// Recomputes the checksums of the records in `file`, so that the reader goes on to parse their fields.
void repairChecksums(std::string& file) {
    std::byte* bytes = reinterpret_cast<std::byte*>(file.data());
    size_t offset = 0;
    while (offset + sizeof(kv::RecordHeader) <= file.size()) {
        kv::RecordHeader header = kv::readHeader(bytes, offset);
        const size_t body = offset + sizeof header;
        if (header.bodySize() <= file.size() - body)
            header.bodySum = kv::checksum({bytes + body, header.bodySize()});
        kv::writeHeader(bytes, offset, header);
        offset += header.recordSize();
    }
}

void require(bool condition) {
    if (!condition)
        std::abort();
}

}  // namespace

/// Opens the input as a store file. The first byte selects whether the checksums are repaired and whether the
/// store is encrypted.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const Folder folder;
    if (size == 0)
        return 0;
    std::string file(data + 1, data + size);
    if (data[0] & 1)
        repairChecksums(file);
    std::ofstream(folder.path + "/fuzz.kv", std::ios::binary) << file;

    kv::Store* store = kv::Store::open("fuzz", {}, data[0] & 2 ? "key" : "");
    if (!store)
        return 0;
    for (const char* key : {"", "a", "b"}) {
        store->getBool(key);
        store->getInt32(key);
        store->getDouble(key);
        store->getString(key);
        store->getStrings(key);
    }
    require(store->setString("a", "written"));
    store->close();
    store = kv::Store::open("fuzz", {}, data[0] & 2 ? "key" : "");
    require(store && store->getString("a") == "written");
    store->close();
    return 0;
}
