#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "kvstore/KeyIndex.h"
#include "kvstore/Record.h"

namespace kv {

class Cipher;
class MappedFile;

/// The values of one store file. Not thread-safe.
class Table {
public:
    /// Opens the file, creating it if necessary. `cipher` is null for an unencrypted file, and otherwise
    /// must outlive the table. Returns null, leaving the file unchanged, if it cannot be opened, does not
    /// match `cipher`, or was written by a later build in a format that this one does not know.
    static std::unique_ptr<Table> open(const std::string& path, Cipher* cipher);
    ~Table();

    /// Returns the value of `key`, or nullopt if it is absent or has another type. The view is valid until
    /// the next call on this table.
    std::optional<std::string_view> find(std::string_view key, ValueType type);

    bool contains(std::string_view key) { return findSlot(key) != nullptr; }

    /// Stores `value` under `key`. Returns false, and keeps the old value, if the disk is full or the key and
    /// value together exceed 1 GiB.
    bool put(std::string_view key, ValueType type, std::string_view value);

    /// Removes `key`. Returns false, and keeps the value, if the disk is full. Removing an absent
    /// key succeeds.
    bool remove(std::string_view key);

    /// Blocks until everything written so far would survive a power cut. Returns false on failure.
    bool flush();

    /// Renames the file, replacing any file that has the new name. Returns false on failure.
    bool moveTo(const std::string& path);

private:
    Table(const std::string& path, Cipher* cipher, std::unique_ptr<MappedFile> file);
    bool load();
    KeyIndex::Slot* findSlot(std::string_view key, std::string_view* value = nullptr);
    void setRecord(std::string_view key, size_t offset);
    std::optional<size_t> append(std::string_view key, ValueType type, std::string_view value);
    bool makeRoom(size_t size);
    bool compact(size_t room);
    std::optional<std::string_view> readText(size_t offset);

    std::string path_;
    Cipher* cipher_;
    std::unique_ptr<MappedFile> file_;
    KeyIndex index_;       ///< the offset of each key's latest record
    size_t end_ = 0;       ///< the offset at which the next record is written
    size_t writable_ = 0;  ///< disk space is allocated up to this offset
    size_t live_ = 0;      ///< the total size of the records in index_
    std::string decrypted_;
    bool hasReportedFullDisk_ = false;  ///< a nearly full disk refuses many values, and takes others between
};

}  // namespace kv
