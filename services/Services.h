#pragma once

#include <array>
#include <chrono>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "services/TokenKey.h"
#include "tests/tools/HouseAdServer.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/PatchServer.h"

/// Fills the empty folder `package` with links to the files of the folder `source`, except that the ones in
/// `changes` get another content. Both folders must be absolute paths, and `source` must stay where it is.
void fillPackage(const std::string& source, const std::string& package,
                 const std::map<std::string, std::string>& changes);

/// Stands for the maker's servers and the outside services, on this machine. They take whatever the game
/// sends, and answer so that every service of the SDK has something to do. Any thread may use them.
class Services {
public:
    /// A request, as a person would want to read it.
    struct Request {
        std::string subject;  ///< what it is about, such as "levels: report"
        std::string content;  ///< what the game has sent, unpacked
    };

    /// Starts the servers. They offer one house ad and no patches.
    Services();

    /// Returns the sections that make the game use these servers, to be added to an "app.txt".
    std::string settings() const;
    /// Like fillPackage(), but also adds the settings to the source's "app.txt", which `changes` cannot
    /// replace.
    void makePackage(const std::string& source, const std::string& package,
                     std::map<std::string, std::string> changes = {}) const;

    /// From now on, every fifth answer or so is an error, garbage, cut off, late or none at all, which
    /// depends on `seed`. Between two calls of passTime(), all requests about a subject have the same fate,
    /// because they may come in any order.
    void failAtRandom(unsigned seed);
    /// Lets time pass for the answers, in place of the real clock; see HttpServer::passTime().
    void passTime(std::chrono::milliseconds time);

    /// Shows each request to `listener`, one at a time, before it is answered.
    void listen(std::function<void(const Request&)> listener);
    /// Returns the contents of the requests with this subject so far, oldest first.
    std::vector<std::string> contentsOf(const std::string& subject) const;
    /// Makes contentsOf() begin anew, and frees the memory.
    void forgetRequests();

    PatchServer& patches() { return patches_; }

private:
    HttpServer::Answer answer(const HttpServer::Request& request) const;
    void take(const HttpServer::Request& request, HttpServer::Answer* answer);
    std::array<HttpServer*, 3> servers() { return {&houseAds_.http(), &patches_.http(), &others_}; }

    TokenKey tokenKey_;
    mutable std::mutex mutex_;  ///< guards the next four members
    std::function<void(const Request&)> listener_;
    std::vector<Request> requests_;
    std::optional<unsigned> seed_;  ///< of the failures, if there are any
    unsigned turns_ = 0;            ///< how often passTime() has been called
    // The servers end first, because their threads use the other members.
    HouseAdServer houseAds_;
    PatchServer patches_;
    HttpServer others_;
};
