#include "kvstore/Table.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <cstddef>
#include <cstdio>
#include <utility>

#include "kvstore/Cipher.h"
#include "kvstore/Log.h"
#include "kvstore/MappedFile.h"

namespace kv {
namespace {

// Returns the file size to allocate for `used` bytes of records. A small store gets room to rewrite its
// values many times, because each compaction blocks on the disk.
size_t fileSizeFor(size_t used) {
    const size_t spare = std::clamp<size_t>(used * 16, 64 << 10, 4 << 20);
    return used + std::max(used, spare);
}

// Makes room in the file for `used` bytes of records, and for later ones too unless the disk is nearly full.
// Returns the number of bytes that may be written, or 0 if there is not enough room.
size_t reserve(MappedFile* file, size_t used) {
    const size_t fileSize = file->bytes().size();
    for (const size_t size : {used <= fileSize ? fileSize : fileSizeFor(used), used}) {
        if (file->reserve(size))
            return size;
    }
    return 0;
}

// Returns the part of a header that is authenticated together with an encrypted body.
std::span<const std::byte> boundPart(const RecordHeader& header) {
    return std::as_bytes(std::span(&header, 1)).subspan(offsetof(RecordHeader, keySize));
}

std::string_view textAt(const std::byte* data, size_t size) {
    return {reinterpret_cast<const char*>(data), size};
}

// Makes a rename in the folder of `path` survive a power cut.
bool syncFolder(const std::string& path) {
    const int folder =
        ::open(path.substr(0, path.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return false;
    const bool synced = fsync(folder) == 0;
    close(folder);
    return synced;
}

}  // namespace

std::unique_ptr<Table> Table::open(const std::string& path, Cipher* cipher) {
    auto file = MappedFile::open(path);
    if (!file) {
        log(LogLevel::Error, "cannot open " + path);
        return nullptr;
    }
    std::unique_ptr<Table> table(new Table(path, cipher, std::move(file)));
    if (!table->load())
        return nullptr;
    std::remove((path + ".new").c_str());
    return table;
}

Table::Table(const std::string& path, Cipher* cipher, std::unique_ptr<MappedFile> file)
    : path_(path), cipher_(cipher), file_(std::move(file)) {}

Table::~Table() = default;

// Reads the whole file. Returns false and logs the reason if this table must not use it.
bool Table::load() {
    const auto bytes = file_->bytes();
    bool damaged = false;
    while (const auto record = findRecord(bytes, end_)) {
        if (record->header.isFromLaterBuild()) {
            log(LogLevel::Error, "a later version of the app has written " + path_);
            return false;
        }
        damaged |= record->offset != end_ || !record->intact;
        if (record->offset + sizeof(RecordHeader) + record->header.bodySize() > bytes.size()) {
            // The file was cut within this record. Once the file grows again, its zeros could complete the
            // record, and the value would come back.
            std::fill_n(bytes.data() + record->offset, sizeof(RecordHeader), std::byte{0});
            end_ = record->offset;
            continue;
        }
        end_ = record->offset + record->header.recordSize();
        if (!record->intact)
            continue;
        const auto text = readText(record->offset);
        if (!text) {
            log(LogLevel::Error, "the key does not fit " + path_);
            return false;
        }
        // Looking the key up may read another record into the same buffer.
        const std::string key(text->substr(0, record->header.keySize));
        setRecord(key, record->offset);
    }
    if (damaged)
        log(LogLevel::Warning, "skipped damaged records in " + path_);
    return true;
}

// Returns the concatenated key and value of an intact record, or nullopt if it was not written with this
// table's cipher.
std::optional<std::string_view> Table::readText(size_t offset) {
    const std::byte* file = file_->bytes().data();
    const RecordHeader header = readHeader(file, offset);
    const std::byte* body = file + offset + sizeof header;
    if ((header.encrypted != 0) != (cipher_ != nullptr))
        return std::nullopt;
    if (!cipher_)
        return textAt(body, header.bodySize());
    if (!cipher_->decrypt(boundPart(header), {body, header.bodySize()}, decrypted_))
        return std::nullopt;
    return decrypted_;
}

KeyIndex::Slot* Table::findSlot(std::string_view key, std::string_view* value) {
    return index_.find(std::hash<std::string_view>()(key), [&](size_t offset) {
        const auto text = readText(offset);
        const bool same =
            text && readHeader(file_->bytes().data(), offset).keySize == key.size() && text->starts_with(key);
        if (same && value)
            *value = text->substr(key.size());
        return same;
    });
}

// Makes the record at `offset` the current one for `key`.
void Table::setRecord(std::string_view key, size_t offset) {
    const RecordHeader header = readHeader(file_->bytes().data(), offset);
    const bool removed = header.type == ValueType::Removed;
    live_ += removed ? 0 : header.recordSize();
    if (KeyIndex::Slot* known = findSlot(key)) {
        live_ -= readHeader(file_->bytes().data(), known->offset).recordSize();
        known->offset = offset;
        if (removed)
            index_.erase(known);
    } else if (!removed) {
        index_.insert(std::hash<std::string_view>()(key), offset);
    }
}

std::optional<std::string_view> Table::find(std::string_view key, ValueType type) {
    std::string_view value;
    const KeyIndex::Slot* known = findSlot(key, &value);
    if (!known || readHeader(file_->bytes().data(), known->offset).type != type)
        return std::nullopt;
    return value;
}

bool Table::put(std::string_view key, ValueType type, std::string_view value) {
    const auto offset = append(key, type, value);
    if (offset)
        setRecord(key, *offset);
    return offset.has_value();
}

bool Table::remove(std::string_view key) {
    return !contains(key) || put(key, ValueType::Removed, {});
}

bool Table::flush() {
    return file_->sync() && syncFolder(path_);
}

bool Table::moveTo(const std::string& path) {
    if (std::rename(path_.c_str(), path.c_str()) != 0)
        return false;
    path_ = path;
    return true;
}

// Appends a record and returns its offset, or nullopt on failure.
std::optional<size_t> Table::append(std::string_view key, ValueType type, std::string_view value) {
    if (key.size() > largestBody || value.size() > largestBody - key.size())
        return std::nullopt;
    RecordHeader header;
    header.keySize = static_cast<uint32_t>(key.size());
    header.valueSize = static_cast<uint32_t>(value.size());
    header.type = type;
    header.encrypted = cipher_ != nullptr;
    if (!makeRoom(header.recordSize())) {
        if (!std::exchange(hasReportedFullDisk_, true))
            log(LogLevel::Error, "no room to write " + path_);
        return std::nullopt;
    }

    std::byte* file = file_->bytes().data();
    std::byte* body = file + end_ + sizeof header;
    if (!cipher_) {
        std::copy_n(reinterpret_cast<const std::byte*>(key.data()), key.size(), body);
        std::copy_n(reinterpret_cast<const std::byte*>(value.data()), value.size(), body + key.size());
    } else if (!cipher_->encrypt(boundPart(header), key, value, body)) {
        return std::nullopt;
    }
    header.bodySum = checksum({body, header.bodySize()});
    writeHeader(file, end_, header);
    end_ += header.recordSize();
    return end_ - header.recordSize();
}

bool Table::makeRoom(size_t size) {
    const size_t used = end_ + size;
    if (used <= writable_)
        return true;
    const bool isFull = used > file_->bytes().size();
    const bool isMostlyGarbage = end_ > 2 * live_;
    if (isFull && isMostlyGarbage && compact(size))
        return true;
    const size_t reserved = reserve(file_.get(), used);
    writable_ = std::max(writable_, reserved);
    return reserved > 0;
}

// Moves the live records to a new file with room for `size` more bytes. The old file stays until the new one
// is complete on the disk.
bool Table::compact(size_t size) {
    const std::string newPath = path_ + ".new";
    std::remove(newPath.c_str());
    auto newFile = MappedFile::open(newPath);
    const size_t reserved = newFile ? reserve(newFile.get(), live_ + size) : 0;
    if (reserved == 0) {
        std::remove(newPath.c_str());
        return false;
    }

    const std::byte* from = file_->bytes().data();
    std::byte* to = newFile->bytes().data();
    size_t end = 0;
    KeyIndex newIndex = index_;
    for (KeyIndex::Slot& slot : newIndex.slots()) {
        if (slot.isFree())
            continue;
        const RecordHeader header = readHeader(from, slot.offset);
        std::copy_n(from + slot.offset + sizeof header, header.bodySize(), to + end + sizeof header);
        writeHeader(to, end, header);
        slot.offset = end;
        end += header.recordSize();
    }
    if (!newFile->sync() || std::rename(newPath.c_str(), path_.c_str()) != 0) {
        std::remove(newPath.c_str());
        return false;
    }

    index_ = std::move(newIndex);
    file_ = std::move(newFile);
    writable_ = reserved;
    end_ = end;
    return true;
}

}  // namespace kv
