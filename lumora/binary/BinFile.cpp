#include "lumora/binary/BinFile.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <vector>

#include "engine/base/Utf8.h"
#include "lumora/binary/BinLayout.h"

namespace lumora {

static_assert(std::endian::native == std::endian::little, "files hold numbers the way memory does");

namespace {

/// Reads values one after the other. After the first problem everything reads as 0 or empty.
class InputStream {
public:
    InputStream(std::span<const uint8_t> bytes, size_t* room) : rest_(bytes), room_(*room) {}

    bool isGood() const { return good_; }
    bool isAtEnd() const { return rest_.empty(); }
    void fail() { good_ = false; }

    template <typename Number>
    requires std::is_arithmetic_v<Number>
    void operator()(Number& value) {
        value = 0;
        const std::span<const uint8_t> bytes = take(sizeof value);
        std::copy(bytes.begin(), bytes.end(), reinterpret_cast<uint8_t*>(&value));
        if constexpr (std::is_floating_point_v<Number>) {
            good_ = good_ && std::isfinite(value);
        }
    }

    void operator()(StringIndex& index) {
        uint16_t number = 0;
        (*this)(number);
        good_ = good_ && number < stringLengths_.size() && spend(stringLengths_[number]);
        index = StringIndex{number};
    }

    void operator()(std::string& text) {
        uint16_t length = 0;
        (*this)(length);
        const std::span<const uint8_t> bytes = take(length);
        text.assign(bytes.begin(), bytes.end());
        std::u32string letters;
        good_ = good_ && engine::utf8ToUtf32(text, &letters);
        // Entry 0 is the empty text, which is what an absent index refers to.
        good_ = good_ && (!stringLengths_.empty() || text.empty());
        stringLengths_.push_back(length);
    }

    /// Grows the list one item at a time, so that a wrong count runs out of input before it fills the memory.
    template <typename Item, typename Read>
    void operator()(google::protobuf::RepeatedPtrField<Item>& items, Read readItem) {
        uint16_t count = 0;
        (*this)(count);
        for (; good_ && count > 0; --count)
            readItem(*items.Add());
    }

private:
    std::span<const uint8_t> take(size_t size) {
        good_ = good_ && size <= rest_.size() && spend(size);
        if (!good_)
            return {};
        const std::span<const uint8_t> taken = rest_.first(size);
        rest_ = rest_.subspan(size);
        return taken;
    }

    /// Returns false if there is not as much room.
    bool spend(size_t size) {
        const bool isEnough = size <= room_;
        room_ -= isEnough ? size : 0;
        return isEnough;
    }

    std::span<const uint8_t> rest_;
    size_t& room_;
    std::vector<size_t> stringLengths_;
    bool good_ = true;
};

}  // namespace

std::unique_ptr<LumoraInfo::OrvFile> parseBinaryScene(std::span<const uint8_t> bytes, size_t* room) {
    if (bytes.size() < binarySceneMark.size() ||
        !std::equal(binarySceneMark.begin(), binarySceneMark.end(), bytes.begin())) {
        return nullptr;
    }
    InputStream stream(bytes.subspan(binarySceneMark.size()), room);
    uint16_t version = 0;
    stream(version);
    if (version != binarySceneVersion)
        return nullptr;
    auto document = std::make_unique<LumoraInfo::OrvFile>();
    transfer(stream, *document);
    return stream.isGood() && stream.isAtEnd() ? std::move(document) : nullptr;
}

}  // namespace lumora
