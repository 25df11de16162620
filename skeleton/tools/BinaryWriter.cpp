/*
 * Builds the binary form of a description in memory: the mark, a 16-bit version and then the
 * fields in the order in which transfer() visits them. transfer() and the stream call each other
 * until they reach plain values, whose type selects the encoding.
 */
#include "skeleton/tools/BinaryWriter.h"

#include <type_traits>

#include "skeleton/BinaryLayout.h"

namespace skeleton {

namespace {

class OutputStream {
public:
    explicit OutputStream(std::string* bytes) : bytes_(*bytes) {}

    template <typename T>
    void operator()(T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            // Copies the number as it lies in memory, so the byte order is that of the machine
            // running the tool.
            bytes_.append(reinterpret_cast<const char*>(&value), sizeof value);
        } else {
            transfer(*this, value);
        }
    }

    void operator()(std::string& text) {
        auto length = static_cast<uint16_t>(text.size());
        (*this)(length);
        bytes_.append(text, 0, length);
    }

    template <typename Enum>
    void operator()(Enum& value, Enum /*last*/) {
        bytes_ += static_cast<char>(value);
    }

    template <typename Item>
    void operator()(std::vector<Item>& items) {
        (*this)(items, [this](Item& item) { (*this)(item); });
    }

    template <typename Item, typename Function>
    requires std::is_invocable_v<Function, Item&>
    void operator()(std::vector<Item>& items, Function writeItem) {
        auto count = static_cast<uint32_t>(items.size());
        (*this)(count);
        for (Item& item : items)
            writeItem(item);
    }

private:
    std::string& bytes_;
};

}  // namespace

std::string toBinary(const SkeletonDescription& description) {
    std::string bytes(binaryMark);
    OutputStream stream(&bytes);
    uint16_t version = 1;
    stream(version);
    // The stream's operators take non-const references, which the fields of a const description
    // cannot bind to.
    SkeletonDescription copy = description;
    transfer(stream, copy);
    return bytes;
}

}  // namespace skeleton
