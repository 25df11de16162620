#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/net/EndpointClient.h"

/// Sends the requests about players and the sources of installs, which NetAct.h marks as its own. A reply
/// that should be compressed but is not arrives as "".
class GameToolNet : public EndpointClient {
public:
    /// Returns the instance, which is created on first use and never destroyed. The first use seeds rand().
    static GameToolNet* getInstance();

    /// Returns the text, up to its first NUL, in the scrambled form that the server expects: compressed,
    /// encoded for a URL and mixed with random characters. There is no key, so it keeps nothing secret.
    /// Returns an empty string if compression fails.
    std::string encrypt(const std::string& text) const;

    /// Returns the text that `makeText` makes of the records, in that form. If it is too long for a request,
    /// records are removed from the end until it is not, or only one is left.
    template <typename Record, typename MakeText>
    std::string encryptWhatFits(std::vector<Record>* records, const MakeText& makeText) const {
        std::string data = encrypt(makeText(*records));
        while (data.size() > longestUrlData && records->size() > 1) {
            records->resize(std::max<size_t>(records->size() * longestUrlData / data.size(), 1));
            data = encrypt(makeText(*records));
        }
        return data;
    }

    /// Returns `length` random letters and digits.
    std::string randomString(int length) const;

    /// Reverses encrypt(). Returns "" if the text is not in that form.
    std::string decrypt(const std::string& text) const;

    /// Return the text, up to its first NUL, in the gzip format, or nothing if the compression fails.
    std::string gzip(const std::string& text) const;
    std::vector<uint8_t> zip(const std::string& text) const;
    /// Returns the text that was compressed, or "" if the bytes are damaged or the text is longer than 1 MB.
    std::string UnGzip(const std::vector<uint8_t>& bytes) const;

    /// Downloads `url` to the file `path`, as TorvexNet does, but tells `callback` only how that has ended:
    /// with TorvexNet::downloadSuccess or TorvexNet::downloadFail. Does nothing while the same URL, or
    /// another one to the same file, is already being downloaded.
    void downloadFile(const std::string& url, const std::string& path,
                      const std::function<void(const std::string&)>& callback) const;

private:
    GameToolNet();
};
