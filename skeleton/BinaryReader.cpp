/*
 * Decodes the binary format: parse() checks the mark and the version, then lets transfer() walk
 * the description while InputStream consumes the bytes. Failed reads are not reported one by one.
 * They collect in a flag that parse() tests once at the end, so a failed parse can leave the
 * description partly filled.
 */
#include "skeleton/BinaryReader.h"

#include <algorithm>
#include <bit>
#include <type_traits>

#include "skeleton/BinaryLayout.h"

namespace skeleton {

static_assert(std::endian::native == std::endian::little, "files hold numbers the way memory does");

namespace {

// Reads values sequentially from a byte buffer. After a read past the end, all further reads fail.
class InputStream {
public:
    explicit InputStream(std::string_view bytes) : rest_(bytes) {}

    bool isGood() const { return good_; }
    bool isAtEnd() const { return rest_.empty(); }

    template <typename T>
    void operator()(T& value) {
        if constexpr (std::is_arithmetic_v<T>) {
            // After a failure take() returns no bytes, so the value keeps what it held before.
            const std::string_view bytes = take(sizeof value);
            std::copy(bytes.begin(), bytes.end(), reinterpret_cast<char*>(&value));
        } else {
            transfer(*this, value);
        }
    }

    void operator()(std::string& text) {
        uint16_t length = 0;
        (*this)(length);
        text = take(length);
    }

    template <typename Enum>
    void operator()(Enum& value, Enum last) {
        uint8_t number = 0;
        (*this)(number);
        // A number above the highest enumerator fails the stream, and the result is then the
        // enumeration's zero value.
        good_ = good_ && number <= static_cast<uint8_t>(last);
        value = good_ ? static_cast<Enum>(number) : Enum();
    }

    template <typename Item>
    void operator()(std::vector<Item>& items) {
        (*this)(items, [this](Item& item) { (*this)(item); });
    }

    // Grows the list one item at a time, so that a corrupt count runs out of input instead of
    // exhausting memory.
    template <typename Item, typename Function>
    requires std::is_invocable_v<Function, Item&>
    void operator()(std::vector<Item>& items, Function readItem) {
        uint32_t count = 0;
        (*this)(count);
        for (; good_ && count > 0; --count)
            readItem(items.emplace_back());
    }

private:
    std::string_view take(size_t size) {
        // The flag is combined with its old value, so it cannot become true again, even if a
        // later, smaller read would fit.
        good_ = good_ && size <= rest_.size();
        if (!good_)
            return {};
        const std::string_view taken = rest_.substr(0, size);
        rest_.remove_prefix(size);
        return taken;
    }

    std::string_view rest_;
    bool good_ = true;
};

}  // namespace

bool BinaryReader::parse(std::string_view content, SkeletonDescription* description) {
    if (!content.starts_with(binaryMark)) {
        error_ = "no skeleton file";
        return false;
    }
    InputStream stream(content.substr(binaryMark.size()));
    uint16_t version = 0;
    stream(version);
    if (!acceptVersion(version))
        return false;
    transfer(stream, *description);
    // Bytes left over after the last list count as damage too.
    if (!stream.isGood() || !stream.isAtEnd()) {
        error_ = "damaged";
        return false;
    }
    return true;
}

}  // namespace skeleton
