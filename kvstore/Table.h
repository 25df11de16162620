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
    /// Makes the file when there is none. Null when it cannot be opened or does not fit `cipher`, which is
    /// null for a plain file and must outlive the table; the file is then as it was.
    static std::unique_ptr<Table> open(const std::string& path, Cipher* cipher);
    ~Table();

    /// The value of `key`, valid until the next call; none when it is absent or of another type.
    std::optional<std::string_view> find(std::string_view key, ValueType type);

    bool contains(std::string_view key) { return findSlot(key) != nullptr; }

    /// False, with the old value still there, when the disk is full or the record would pass 1 GiB.
    bool put(std::string_view key, ValueType type, std::string_view value);

    /// False, with the value still there, when the disk is full. An absent key is success.
    bool remove(std::string_view key);

    /// Returns when everything written so far would survive a power cut.
    bool flush();

    /// Renames the file, replacing one that has the new name.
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
    KeyIndex index_;       ///< of each key's last record
    size_t end_ = 0;       ///< where the next record goes
    size_t writable_ = 0;  ///< the file may be written to up to here
    size_t live_ = 0;      ///< bytes of the records in index_
    std::string decrypted_;
};

}  // namespace kv
