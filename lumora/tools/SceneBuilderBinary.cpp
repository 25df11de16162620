/*
 * Serializes a scene to the binary format: ccbiBytes() puts down a mark and a version, then
 * transfer() passes the scene's fields through an OutputStream that appends to one string. Numbers
 * go out raw, while strings and lists get a 16-bit length first.
 */
#include <bit>
#include <limits>
#include <stdexcept>

#include "lumora/binary/BinLayout.h"
#include "lumora/tools/SceneBuilder.h"

namespace lumora {

static_assert(std::endian::native == std::endian::little, "files hold numbers the way memory does");

namespace {

class OutputStream {
public:
    explicit OutputStream(std::string* bytes) : bytes_(*bytes) {}

    void fail() { throw std::invalid_argument("binary scenes cannot hold such a value"); }

    // Appends the value's in-memory bytes, so its declared type sets the width: a uint16_t of 258
    // becomes 02 01.
    template <typename Number>
    requires(std::is_arithmetic_v<Number> || std::is_same_v<Number, StringIndex>) void operator()(
        Number& value) {
        bytes_.append(reinterpret_cast<const char*>(&value), sizeof value);
    }

    void operator()(std::string& text) {
        writeLength(text.size());
        bytes_ += text;
    }

    template <typename Item, typename Write>
    void operator()(google::protobuf::RepeatedPtrField<Item>& items, Write writeItem) {
        writeLength(static_cast<size_t>(items.size()));
        for (Item& item : items)
            writeItem(item);
    }

private:
    void writeLength(size_t length) {
        // 65535 still fits; 65536 would wrap to 0 in the cast below, so it throws instead.
        if (length > std::numeric_limits<uint16_t>::max())
            fail();
        // A named variable is needed because operator() takes a non-const reference.
        auto stored = static_cast<uint16_t>(length);
        (*this)(stored);
    }

    std::string& bytes_;
};

}  // namespace

std::string SceneBuilder::ccbiBytes() const {
    // The mark starts the string directly, without a length prefix.
    std::string bytes(binarySceneMark);
    OutputStream stream(&bytes);
    uint16_t version = binarySceneVersion;
    stream(version);
    // The fields are written from a copy, because transferring a field also sets it.
    LumoraInfo::OrvFile copy = message();
    transfer(stream, copy);
    return bytes;
}

}  // namespace lumora
