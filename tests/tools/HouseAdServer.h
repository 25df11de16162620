#pragma once

#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "tests/tools/HttpServer.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

/// The maker's servers for house ads: one that lists and delivers them and takes the reports, and one that
/// tracks clicks. Any thread may use it.
class HouseAdServer {
public:
    struct App {
        std::string package;
        std::string adsId;
        std::string archiveUrl;
    };

    HouseAdServer() {
        http_.answerBy([this](const HttpServer::Request& request) { return respond(request); });
    }

    HttpServer& http() { return http_; }
    std::string url() const { return http_.url(); }

    /// Returns the lines of "app.txt" that make the SDK use this server.
    std::string settings() const {
        return "version = 3\n[server]\nhouse_ad = " + http_.url() + "\ntracking = " + http_.url() + "\n";
    }

    /// Sets the list for all placements.
    void offer(const std::vector<App>& apps) {
        Json list = Json::array();
        for (const App& app : apps)
            list.push_back({{"productId", app.package}, {"adsId", app.adsId}, {"Path", app.archiveUrl}});
        setReply({{"status", 1}, {"data", TorvexTool::getInstance()->encrypt(list.dump())}});
    }
    /// Sets the reply to requests for a list.
    void setReply(const Json& reply) {
        const std::lock_guard lock(mutex_);
        list_ = reply.dump();
    }
    /// Makes `answer` available for download, and returns its URL.
    std::string addArchive(const std::string& name, const HttpServer::Answer& answer) {
        const std::lock_guard lock(mutex_);
        archives_["/archives/" + name] = answer;
        return http_.url("/archives/" + name);
    }

    /// Returns the payloads of the requests with this action code, such as "105", oldest first.
    std::vector<Json> payloads(const std::string& act) const {
        std::vector<Json> found;
        const std::string start = "act=" + act + "&data=";
        for (const std::string& query : queriesOf("/newPush/www/wwwroot/gateway.php"))
            if (query.starts_with(start))
                found.push_back(Json::parse(TorvexTool::getInstance()->decrypt(query.substr(start.size()))));
        return found;
    }
    std::vector<std::string> queriesOf(const std::string& path) const {
        std::vector<std::string> queries;
        for (const HttpServer::Request& request : http_.requests())
            if (request.path == path)
                queries.push_back(request.query);
        return queries;
    }

private:
    HttpServer::Answer respond(const HttpServer::Request& request) {
        const std::lock_guard lock(mutex_);
        const auto archive = archives_.find(request.path);
        if (archive != archives_.end())
            return archive->second;
        return {.body = request.query.starts_with("act=106") ? list_ : R"({"status":1})"};
    }

    std::mutex mutex_;
    std::string list_ = R"({"status":0})";
    std::map<std::string, HttpServer::Answer> archives_;
    HttpServer http_;  ///< ends first, because its threads use the other members
};
