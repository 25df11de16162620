/*
 * Keeps the open stores in a process-wide registry and turns typed reads and writes into byte
 * strings held by a Table. open() looks a store up by the canonical path of its file before
 * creating one, while backup() and restore() first copy to a temporary file beside the target and
 * then replace the target. Code that needs both locks takes the registry's mutex before the
 * store's, and keeping that order prevents deadlock. Getters and setters take just their store's
 * mutex, so they do not hold up other stores.
 */
#include "kvstore/Store.h"

#include <openssl/evp.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <filesystem>
#include <unordered_map>

#include "kvstore/Cipher.h"
#include "kvstore/MappedFile.h"
#include "kvstore/Table.h"

namespace fs = std::filesystem;

namespace kv {
namespace {

// `mutex` guards both other fields. The map owns the stores, so erasing an entry destroys its
// store.
struct Registry {
    std::mutex mutex;
    std::string rootFolder;
    std::unordered_map<std::string, std::unique_ptr<Store>> stores;  // by the path of their file
};

// Never destroyed, because destructors that run at exit may still use their stores.
Registry& registry() {
    static Registry& instance = *new Registry;
    return instance;
}

// Returns the open store with that path, or null. The caller must hold the registry's lock.
Store* findOpen(const std::string& path) {
    const auto found = registry().stores.find(path);
    return found == registry().stores.end() ? nullptr : found->second.get();
}

void appendHex(std::string& text, unsigned char byte) {
    constexpr char hexDigits[] = "0123456789ABCDEF";
    text += hexDigits[byte >> 4];
    text += hexDigits[byte & 15];
}

// Returns a unique file name for the ID. FORMAT.md describes the encoding.
std::string fileName(const std::string& id) {
    // Bounds the file name: 150 characters, '~', 64 hex digits and ".kv" make 218, which leaves
    // room for the ".new" suffix within the usual limit of 255.
    constexpr size_t longestName = 150;
    constexpr std::string_view plainCharacters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-.";
    std::string name;
    for (const char c : id) {
        if (plainCharacters.find(c) != std::string_view::npos) {
            name += c;
        } else {
            // '%' is not a plain character, so it is escaped too and an escape cannot be confused
            // with literal text. The ID "a/b" becomes "a%2Fb", and "a%2Fb" becomes "a%252Fb".
            name += '%';
            appendHex(name, static_cast<unsigned char>(c));
        }
    }
    // Cutting the name may make two long IDs look alike, so the hash of the whole ID tells them
    // apart. The encoding above does not produce '~', so a shortened name cannot equal an
    // unshortened one.
    if (name.size() > longestName) {
        unsigned char digest[EVP_MAX_MD_SIZE];
        unsigned int size = 0;
        EVP_Digest(id.data(), id.size(), digest, &size, EVP_sha256(), nullptr);
        name.resize(longestName);
        name += '~';
        std::for_each(digest, digest + size, [&name](unsigned char byte) { appendHex(name, byte); });
    }
    return name + ".kv";
}

// Returns the path of a store's file, or "" if the folder does not exist. The path is canonical, so different
// spellings of one folder give the same result.
std::string filePath(const fs::path& folder, const std::string& id) {
    std::error_code error;
    // Only the folder is resolved, because canonical() requires an existing path and the store's
    // file may not exist yet.
    const fs::path canonical = fs::canonical(folder, error);
    return error ? std::string() : (canonical / fileName(id)).string();
}

// Returns the path of a store's file, creating its folder if necessary, or "" on failure. An empty `folder`
// means the root folder. The caller must hold the registry's lock.
std::string storePath(const std::string& id, const std::string& folder) {
    const std::string& chosen = folder.empty() ? registry().rootFolder : folder;
    if (chosen.empty()) {
        log(LogLevel::Error, "no root folder was named yet");
        return {};
    }
    // The error is not examined here: if the folder is still missing, filePath() returns "".
    std::error_code error;
    fs::create_directories(chosen, error);
    return filePath(chosen, id);
}

// Copies a file and syncs the copy to disk. A failure leaves no partial copy behind.
bool copyFile(const std::string& from, const std::string& to) {
    std::error_code error;
    if (fs::copy_file(from, to, fs::copy_options::overwrite_existing, error)) {
        // The mapping is opened just to sync the copy. It is closed on return, which releases its
        // lock so that the caller can open the copy again.
        const auto copy = MappedFile::open(to);
        if (copy && copy->sync())
            return true;
    }
    std::remove(to.c_str());
    return false;
}

// Returns true if the file is an empty store, or has at least one intact record and none that only a later
// build can read.
bool isStoreFile(const std::string& path) {
    // This needs no key, because the checksums cover the bodies as they are stored. A wrong key is
    // therefore not noticed here.
    const auto file = MappedFile::open(path);
    if (!file)
        return false;
    const auto bytes = file->bytes();
    bool hasIntactRecord = false;
    size_t offset = 0;
    while (const auto record = findRecord(bytes, offset)) {
        // This comes before any use of the sizes, whose meaning may differ in a later format.
        if (record->header.isFromLaterBuild())
            return false;
        hasIntactRecord |= record->intact;
        offset = record->offset + record->header.recordSize();
    }
    // Zeros count as empty because reserving space extends a file with zeros. A file with other
    // bytes but no intact record is refused.
    return hasIntactRecord ||
           std::all_of(bytes.begin(), bytes.end(), [](std::byte byte) { return byte == std::byte{0}; });
}

// Writes a 4-byte length and then the text, so "ab" becomes 02 00 00 00 61 62. The length lets a
// part contain any bytes, and it keeps a list of one empty string (four zero bytes) distinct from
// an empty list (no bytes).
void appendPart(std::string& list, std::string_view text) {
    const auto size = static_cast<uint32_t>(text.size());
    list.append(reinterpret_cast<const char*>(&size), sizeof size);
    list.append(text);
}

// Reverses appendPart(). Returns nullopt if a length is incomplete or reaches past the end; an
// empty input gives an empty list.
std::optional<std::vector<std::string>> splitParts(std::string_view list) {
    std::vector<std::string> parts;
    while (!list.empty()) {
        uint32_t size = 0;
        if (list.size() < sizeof size)
            return std::nullopt;
        std::memcpy(&size, list.data(), sizeof size);
        list.remove_prefix(sizeof size);
        if (list.size() < size)
            return std::nullopt;
        parts.emplace_back(list.substr(0, size));
        list.remove_prefix(size);
    }
    return parts;
}

void answer(bool* found, bool value) {
    if (found)
        *found = value;
}

}  // namespace

void initialize(const std::string& rootFolder, LogLevel level) {
    const std::lock_guard lock(registry().mutex);
    // A non-empty root folder marks that an earlier call has taken effect. The path is made
    // absolute so that a later change of the working directory does not move it.
    if (registry().rootFolder.empty()) {
        std::error_code error;
        registry().rootFolder = fs::absolute(rootFolder, error).string();
        setLogLevel(level);
    }
}

Store* Store::open(const std::string& id, const std::string& folder, std::string_view cryptKey) {
    // Held until the store is registered, so two threads that open the same store at once get the
    // same pointer.
    const std::lock_guard lock(registry().mutex);
    const std::string path = storePath(id, folder);
    if (path.empty())
        return nullptr;
    if (Store* known = findOpen(path))
        return known;
    std::unique_ptr<Cipher> cipher;
    if (!cryptKey.empty()) {
        // The name passed here depends on the ID but not on the folder, so a backup placed in
        // another folder still matches the same key.
        cipher = Cipher::create(cryptKey, fileName(id));
        if (!cipher)
            return nullptr;
    }
    auto table = Table::open(path, cipher.get());
    if (!table)
        return nullptr;
    // The table uses the cipher through a plain pointer, so the store owns both. Its members are
    // destroyed in reverse order, the table before the cipher.
    Store* store = new Store(path, std::move(cipher), std::move(table));
    registry().stores.emplace(path, store);
    return store;
}

bool Store::backup(const std::string& id, const std::string& backupFolder, const std::string& folder) {
    const std::lock_guard lock(registry().mutex);
    std::error_code error;
    fs::create_directories(backupFolder, error);
    const std::string path = storePath(id, folder);
    const std::string copy = filePath(backupFolder, id);
    if (path.empty() || copy.empty() || path == copy)
        return false;
    Store* const known = findOpen(path);
    // Keeps an open store from being written during the copy. If the store is not open, the lock
    // is empty, and the registry's lock keeps this process from opening it meanwhile.
    const auto lockedStore = known ? std::unique_lock(known->mutex_) : std::unique_lock<std::mutex>();
    // The earlier backup stays in place until the new copy is complete and synced, because
    // rename() replaces it in one step.
    const std::string newCopy = copy + ".new";
    return copyFile(path, newCopy) && std::rename(newCopy.c_str(), copy.c_str()) == 0;
}

bool Store::restore(const std::string& id, const std::string& backupFolder, const std::string& folder) {
    const std::lock_guard lock(registry().mutex);
    const std::string path = storePath(id, folder);
    const std::string copy = filePath(backupFolder, id);
    if (path.empty() || copy.empty() || path == copy)
        return false;
    Store* const known = findOpen(path);
    const auto lockedStore = known ? std::unique_lock(known->mutex_) : std::unique_lock<std::mutex>();
    const std::string newFile = path + ".new";
    if (!copyFile(copy, newFile))
        return false;
    // An open store must switch its table as well as its file, so that existing Store pointers see
    // the restored values. For a closed store, renaming the file is enough.
    const bool restored = isStoreFile(newFile) && (known ? known->replaceFile(newFile)
                                                         : std::rename(newFile.c_str(), path.c_str()) == 0);
    if (!restored)
        std::remove(newFile.c_str());
    return restored;
}

Store::Store(const std::string& path, std::unique_ptr<Cipher> cipher, std::unique_ptr<Table> table)
    : path_(path), cipher_(std::move(cipher)), table_(std::move(table)) {}

// Defined here because Cipher and Table are incomplete types in the header, where their unique_ptr
// members could not be destroyed.
Store::~Store() = default;

void Store::close() {
    const std::lock_guard lock(registry().mutex);
    // This destroys the object itself, so nothing may use a member afterwards, and no other thread
    // may still be using the store. The entry is looked up first so that erase() does not depend
    // on path_ while destroying it.
    registry().stores.erase(registry().stores.find(path_));
}

// Replaces the store's file with `newFile` and switches to its values.
bool Store::replaceFile(const std::string& newFile) {
    // The caller must hold mutex_. Opening with the store's own cipher is what rejects a backup
    // made with another key. table_ changes only after both steps succeed, so a failure keeps the
    // old table in use.
    auto table = Table::open(newFile, cipher_.get());
    if (!table || !table->moveTo(path_))
        return false;
    table_ = std::move(table);
    return true;
}

template <typename T>
T Store::getNumber(std::string_view key, ValueType type, T defaultValue, bool* found) const {
    const std::lock_guard lock(mutex_);
    const auto bytes = table_->find(key, type);
    // The size must match exactly, since the copy below reads sizeof(T) bytes. It uses memcpy
    // because the stored bytes need not be aligned for T.
    const bool valid = bytes && bytes->size() == sizeof(T);
    answer(found, valid);
    if (valid)
        std::memcpy(&defaultValue, bytes->data(), sizeof(T));
    return defaultValue;
}

template <typename T>
bool Store::setNumber(std::string_view key, ValueType type, T value) {
    const std::lock_guard lock(mutex_);
    return table_->put(key, type, {reinterpret_cast<const char*>(&value), sizeof value});
}

bool Store::getBool(std::string_view key, bool defaultValue, bool* found) const {
    // Read as uint8_t because a stored byte other than 0 or 1 would not be a valid bool; any
    // non-zero byte counts as true.
    return getNumber<uint8_t>(key, ValueType::Bool, defaultValue, found) != 0;
}

int32_t Store::getInt32(std::string_view key, int32_t defaultValue, bool* found) const {
    return getNumber(key, ValueType::Int32, defaultValue, found);
}

uint32_t Store::getUInt32(std::string_view key, uint32_t defaultValue, bool* found) const {
    return getNumber(key, ValueType::UInt32, defaultValue, found);
}

int64_t Store::getInt64(std::string_view key, int64_t defaultValue, bool* found) const {
    return getNumber(key, ValueType::Int64, defaultValue, found);
}

float Store::getFloat(std::string_view key, float defaultValue, bool* found) const {
    return getNumber(key, ValueType::Float, defaultValue, found);
}

double Store::getDouble(std::string_view key, double defaultValue, bool* found) const {
    return getNumber(key, ValueType::Double, defaultValue, found);
}

std::string Store::getString(std::string_view key, std::string_view defaultValue, bool* found) const {
    std::string value;
    // readString() locks mutex_ itself, so this method must not hold it: the mutex is not
    // recursive.
    const bool known = readString(key, value);
    answer(found, known);
    if (!known)
        value = defaultValue;
    return value;
}

std::vector<std::string> Store::getStrings(std::string_view key, const std::vector<std::string>& defaultValue,
                                           bool* found) const {
    const std::lock_guard lock(mutex_);
    const auto list = table_->find(key, ValueType::Strings);
    // A list that cannot be split counts as not found. The parts are copied out while the lock is
    // still held.
    auto values = list ? splitParts(*list) : std::nullopt;
    answer(found, values.has_value());
    return std::move(values).value_or(defaultValue);
}

bool Store::readString(std::string_view key, std::string& value) const {
    const std::lock_guard lock(mutex_);
    const auto text = table_->find(key, ValueType::String);
    // Copied under the lock, because a later write may change the bytes that `text` refers to.
    if (text)
        value.assign(*text);
    return text.has_value();
}

bool Store::setBool(std::string_view key, bool value) {
    return setNumber<uint8_t>(key, ValueType::Bool, value);
}

bool Store::setInt32(std::string_view key, int32_t value) {
    return setNumber(key, ValueType::Int32, value);
}

bool Store::setUInt32(std::string_view key, uint32_t value) {
    return setNumber(key, ValueType::UInt32, value);
}

bool Store::setInt64(std::string_view key, int64_t value) {
    return setNumber(key, ValueType::Int64, value);
}

bool Store::setFloat(std::string_view key, float value) {
    return setNumber(key, ValueType::Float, value);
}

bool Store::setDouble(std::string_view key, double value) {
    return setNumber(key, ValueType::Double, value);
}

bool Store::setString(std::string_view key, std::string_view value) {
    const std::lock_guard lock(mutex_);
    return table_->put(key, ValueType::String, value);
}

bool Store::setStrings(std::string_view key, const std::vector<std::string>& values) {
    // The list is built before locking, so a long one does not hold up other threads.
    std::string list;
    for (const std::string& value : values)
        appendPart(list, value);
    const std::lock_guard lock(mutex_);
    return table_->put(key, ValueType::Strings, list);
}

bool Store::has(std::string_view key) const {
    const std::lock_guard lock(mutex_);
    return table_->contains(key);
}

bool Store::remove(std::string_view key) {
    const std::lock_guard lock(mutex_);
    return table_->remove(key);
}

bool Store::flush() {
    // Other calls on this store, including getters, wait until the flush has finished.
    const std::lock_guard lock(mutex_);
    return table_->flush();
}

}  // namespace kv
