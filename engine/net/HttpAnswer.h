#pragma once

#include <sys/types.h>

#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/// Reads the answer to one HTTP request while it arrives.
class HttpAnswer {
public:
    /// Waits for bytes, writes at most `size` of them to `bytes` and returns their number: 0 if the server
    /// has closed the connection, and a negative one if that has failed.
    using Source = std::function<ssize_t(char* bytes, size_t size)>;
    /// Takes the next part of the content. Returning false ends the reading.
    using Receiver = std::function<bool(std::string_view part)>;

    /// The most bytes that the lines before the content may have, those of interim answers included. The
    /// lines around each chunk may have as many.
    static constexpr size_t largestHead = size_t{64} << 10;

    explicit HttpAnswer(Source source);

    /// Reads the status and the headers. Interim answers like "103 Early Hints" are skipped. Returns false if
    /// none arrive that can be understood.
    bool readHead();
    /// Reads the content, which comes after the head. Returns whether all of it has arrived.
    bool readContent(const Receiver& receive);
    /// Returns whether the server has closed the connection, as far as that was read.
    bool isClosed() const { return isClosed_; }

    int getStatus() const { return status_; }
    /// Returns the values of all headers with this name in any spelling, in their order.
    std::vector<std::string> getHeaders(std::string_view name) const;
    /// Returns the words of a header that is a list, in small letters. It makes no difference whether the
    /// server has sent them in one line or in several.
    std::vector<std::string> getWords(std::string_view name) const;
    /// Returns the size of the content as it arrives, or 0 if the server does not tell it in advance.
    uint64_t getContentSize() const { return size_.value_or(0); }

private:
    bool fill();
    bool readLine(std::string* line, size_t* room);
    bool readHeaders(size_t* room);
    bool readFraming();
    bool readSize();
    bool readBytes(uint64_t count, const Receiver& receive);
    bool readChunks(const Receiver& receive);

    const Source source_;
    std::vector<char> buffer_;
    std::string_view rest_;  ///< what has arrived and was not read yet, in the buffer
    bool isClosed_ = false;

    int status_ = 0;
    std::vector<std::pair<std::string, std::string>> headers_;
    bool isChunked_ = false;
    /// The size of the content, if the head tells it. Without that and without chunks, the content ends with
    /// the connection.
    std::optional<uint64_t> size_;
};

/// Returns whether a word of "Content-Encoding" or "Transfer-Encoding" means that the content is packed.
/// Servers send many others there, such as "identity", "binary" or "UTF-8", which say nothing about that.
bool isPacking(std::string_view word);

/// Splits a header line into its name and its value, without the blanks around the value.
std::pair<std::string, std::string> splitHeader(std::string_view line);

}  // namespace engine
