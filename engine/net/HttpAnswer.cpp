#include "engine/net/HttpAnswer.h"

#include <strings.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <iterator>

#include "engine/base/Strings.h"

namespace engine {
namespace {

constexpr size_t bufferSize = size_t{16} << 10;

constexpr int firstStatus = 100;
constexpr int firstFinalStatus = 200;
constexpr int noContent = 204;
constexpr int notModified = 304;

/// Reads the number at the start of `text`. Returns what follows it, or nullopt if there is none.
template <typename Number>
std::optional<std::string_view> readNumber(std::string_view text, int base, Number* number) {
    const char* const end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, *number, base);
    if (error != std::errc())
        return {};
    return std::string_view(rest, static_cast<size_t>(end - rest));
}

/// Returns the status of a line like "HTTP/1.1 200 OK", or 0 if it is none.
int statusOf(std::string_view line) {
    constexpr std::string_view protocol = "HTTP/1.";
    constexpr size_t start = protocol.size() + 2;
    int status = 0;
    if (!line.starts_with(protocol) || line.size() < start || line[start - 1] != ' ')
        return 0;
    const auto reason = readNumber(line.substr(start), 10, &status);
    const bool isStatus = reason && (reason->empty() || reason->front() == ' ') && status >= firstStatus;
    return isStatus ? status : 0;
}

}  // namespace

bool isPacking(std::string_view word) {
    constexpr std::string_view packings[] = {
        "gzip",       "x-gzip",       "deflate",   "br",  "zstd", "compress",
        "x-compress", "pack200-gzip", "aes128gcm", "dcb", "dcz",  "exi",
    };
    return std::find(std::begin(packings), std::end(packings), word) != std::end(packings);
}

std::pair<std::string, std::string> splitHeader(std::string_view line) {
    const size_t colon = std::min(line.find(':'), line.size());
    const std::string_view value = trim(line.substr(std::min(colon + 1, line.size())));
    return {std::string(trim(line.substr(0, colon))), std::string(value)};
}

HttpAnswer::HttpAnswer(Source source) : source_(std::move(source)), buffer_(bufferSize) {}

bool HttpAnswer::readHead() {
    size_t room = largestHead;
    std::string line;
    do {
        status_ = readLine(&line, &room) ? statusOf(line) : 0;
        if (status_ == 0 || !readHeaders(&room))
            return false;
    } while (status_ < firstFinalStatus);
    return readFraming();
}

bool HttpAnswer::readContent(const Receiver& receive) {
    if (isChunked_)
        return readChunks(receive);
    if (size_)
        return readBytes(*size_, receive);
    while (!rest_.empty() || fill()) {
        if (!receive(std::exchange(rest_, {})))
            return false;
    }
    return isClosed_;
}

std::vector<std::string> HttpAnswer::getHeaders(std::string_view name) const {
    std::vector<std::string> values;
    for (const auto& [header, value] : headers_) {
        if (header.size() == name.size() && strncasecmp(header.data(), name.data(), name.size()) == 0)
            values.emplace_back(trim(value));
    }
    return values;
}

std::vector<std::string> HttpAnswer::getWords(std::string_view name) const {
    std::vector<std::string> words;
    for (const std::string& value : getHeaders(name)) {
        for (const std::string& part : split(value, ',')) {
            std::string word(trim(part));
            std::transform(word.begin(), word.end(), word.begin(),
                           [](unsigned char c) { return std::tolower(c); });
            if (!word.empty())
                words.push_back(std::move(word));
        }
    }
    return words;
}

/// Waits for further bytes. Returns false if there are none.
bool HttpAnswer::fill() {
    const ssize_t count = source_(buffer_.data(), buffer_.size());
    isClosed_ = count == 0;
    rest_ = {buffer_.data(), static_cast<size_t>(std::max<ssize_t>(count, 0))};
    return count > 0;
}

/// Reads a line without its line break, which takes its bytes from `*room`.
bool HttpAnswer::readLine(std::string* line, size_t* room) {
    line->clear();
    while (!rest_.empty() || fill()) {
        const std::string_view part = rest_.substr(0, std::min(rest_.find('\n'), rest_.size() - 1) + 1);
        if (part.size() > *room)
            return false;
        *room -= part.size();
        line->append(part);
        rest_.remove_prefix(part.size());
        if (line->back() == '\n') {
            line->pop_back();
            if (line->ends_with('\r'))
                line->pop_back();
            return true;
        }
    }
    return false;
}

/// Reads the lines up to the empty one.
bool HttpAnswer::readHeaders(size_t* room) {
    headers_.clear();
    for (std::string line; readLine(&line, room);) {
        if (line.empty())
            return true;
        // A line that begins with a blank continues the one before it.
        if ((line.front() == ' ' || line.front() == '\t') && !headers_.empty())
            headers_.back().second += line;
        else
            headers_.push_back(splitHeader(line));
    }
    return false;
}

/// Finds out where the content ends. Returns false if the head contradicts itself, or if the transfer is
/// packed, for which no request asks.
bool HttpAnswer::readFraming() {
    const std::vector<std::string> codings = getWords("Transfer-Encoding");
    isChunked_ = false;
    size_.reset();
    if (status_ == noContent || status_ == notModified) {
        size_ = 0;
        return true;
    }
    if (std::any_of(codings.begin(), codings.end(), isPacking))
        return false;
    isChunked_ = std::find(codings.begin(), codings.end(), "chunked") != codings.end();
    return isChunked_ || readSize();
}

/// Reads the size of the content. Some servers tell it twice, and others send "-1" if they do not know it.
bool HttpAnswer::readSize() {
    for (const std::string& word : getWords("Content-Length")) {
        uint64_t size = 0;
        const auto rest = readNumber(word, 10, &size);
        if (!rest || !rest->empty())
            continue;
        if (size_.value_or(size) != size)
            return false;
        size_ = size;
    }
    return true;
}

bool HttpAnswer::readBytes(uint64_t count, const Receiver& receive) {
    while (count > 0 && (!rest_.empty() || fill())) {
        const std::string_view part =
            rest_.substr(0, static_cast<size_t>(std::min<uint64_t>(count, rest_.size())));
        rest_.remove_prefix(part.size());
        count -= part.size();
        if (!receive(part))
            return false;
    }
    return count == 0;
}

/// Each chunk has its size in a line before it, and an empty line after it. Behind the last one, whose size
/// is 0, more headers may follow. Some servers close the connection before the empty line that ends them.
bool HttpAnswer::readChunks(const Receiver& receive) {
    while (true) {
        size_t room = largestHead;
        std::string line;
        uint64_t size = 0;
        const auto extension = readLine(&line, &room) ? readNumber(line, 16, &size) : std::nullopt;
        if (!extension || (!trim(*extension).empty() && !trim(*extension).starts_with(';')))
            return false;
        if (size == 0) {
            readHeaders(&room);
            return true;
        }
        if (!readBytes(size, receive) || !readLine(&line, &room) || !line.empty())
            return false;
    }
}

}  // namespace engine
