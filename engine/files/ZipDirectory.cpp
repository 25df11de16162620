#include "engine/files/ZipDirectory.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>
#include <fstream>
#include <string_view>

namespace engine {
namespace {

/// Returns a number that lies this far behind the beginning of `bytes`.
template <typename Number>
Number numberAt(std::string_view bytes, size_t offset) {
    Number number;
    std::memcpy(&number, bytes.data() + offset, sizeof number);
    return number;
}

/// Returns whether more than `most` entries are listed one after the other from `position` on.
bool hasMoreEntriesAt(std::ifstream& file, uint64_t position, int most) {
    std::array<char, 46> header;
    const std::string_view bytes(header.data(), header.size());
    file.clear();
    file.seekg(static_cast<std::streamoff>(position));
    for (int count = 0; file.read(header.data(), header.size()) && bytes.starts_with("PK\1\2"); count++) {
        if (count == most)
            return true;
        // Its name, additional facts and a comment follow.
        file.ignore(numberAt<uint16_t>(bytes, 28) + numberAt<uint16_t>(bytes, 30) +
                    numberAt<uint16_t>(bytes, 32));
    }
    return false;
}

/// Returns the position of the list that belongs to a large archive.
uint64_t findLargeList(std::ifstream& file, uint64_t endRecord) {
    std::array<char, 56> record{};
    file.clear();
    file.seekg(static_cast<std::streamoff>(endRecord));
    file.read(record.data(), record.size());
    return numberAt<uint64_t>({record.data(), record.size()}, 48);
}

}  // namespace

bool hasMoreZipEntries(const std::string& archivePath, int most) {
    constexpr size_t endSize = 22;
    constexpr size_t linkSize = 20;
    constexpr std::streamoff longestEnd = (64 << 10) + endSize + linkSize;
    std::ifstream file(archivePath, std::ios::binary | std::ios::ate);
    if (!file)
        return false;
    const std::streamoff size = std::min<std::streamoff>(file.tellg(), longestEnd);
    std::string end(static_cast<size_t>(size), '\0');
    file.seekg(-size, std::ios::end);
    file.read(end.data(), size);

    // The record at the end has the number of entries, too, but only its last 16 bits. A comment can follow
    // the record, and look like another one. The zip library reads the entries of both.
    for (size_t at = end.find("PK\5\6"); at < end.size() && end.size() - at >= endSize;
         at = end.find("PK\5\6", at + 1)) {
        if (hasMoreEntriesAt(file, numberAt<uint32_t>(end, at + 16), most))
            return true;
        const size_t link = at - linkSize;
        if (at >= linkSize && end.compare(link, 4, "PK\6\7") == 0 &&
            hasMoreEntriesAt(file, findLargeList(file, numberAt<uint64_t>(end, link + 8)), most))
            return true;
    }
    return false;
}

}  // namespace engine
