#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "torvex_sdk/TorvexClass/net/Endpoint.h"
#include "torvex_sdk/TorvexClass/net/NetAct.h"

/// Sends the requests about players and the sources of installs, which NetAct.h marks as its own. "app.txt"
/// names the servers: "user_statistics", "tracking" and "retention". A request to one that it does not name
/// fails without leaving the device. Main thread only. Every callback runs in a later frame.
class GameToolNet {
public:
    /// Receives the reply, decompressed, or TorvexNet::networkFail after the last attempt has failed. A reply
    /// that should be compressed but is not arrives as "".
    using ReplyCallback = std::function<void(std::string)>;

    /// Returns the instance, which is created on first use and never destroyed. The first use seeds rand().
    static GameToolNet* getInstance();

    /// Sends a GET of the action's URL followed by `data`, which the caller has encoded. A failed request is
    /// repeated up to `retries` times, each time `delaySeconds` after the failure. `callback` may be empty;
    /// otherwise it is called once.
    void sendHttp(NET_ACT act, const std::string& data, const ReplyCallback& callback, int retries,
                  int delaySeconds);

    /// Returns whether the server has accepted the request. Only the replies to some actions tell that; the
    /// reply to any other one always passes.
    static bool checkResponeDataStatus(NET_ACT act, const std::string& reply);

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

private:
    GameToolNet();
};
