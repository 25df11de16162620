#pragma once

#include <algorithm>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "engine/base/Md5.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/ZipFile.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"

/// A hot-update server on this machine. It offers its patches to every app that does not have them.
class PatchServer {
public:
    using Files = std::map<std::string, std::string>;

    /// Listens at `port`, or at any free one.
    explicit PatchServer(int port = 0) : server_(port) {
        server_.answerBy([this](const HttpServer::Request& request) { return answer(request); });
    }

    HttpServer& http() { return server_; }
    std::string url() const { return server_.url(); }

    /// Offers a version of the patch "look" with these assets, and returns its description for further
    /// changes. The assets that begin with "/zip" come in an archive.
    Json& offerPatch(int version, const Files& assets, const std::vector<std::string>& removed = {}) {
        Json patch{{"patch_name", "look"}, {"to_version", version}};
        std::vector<std::pair<std::string, std::string>> archived;
        for (const auto& [path, content] : assets) {
            const std::string id = "v" + std::to_string(version) + "_" + std::to_string(patch["add"].size());
            patch["add"].push_back({{"config_path", path}, {"file_assetId", id}});
            if (path.starts_with("/zip"))
                archived.emplace_back(id, content);
            else
                patch["file_download_list"].push_back(offerFile(id, content));
        }
        if (!archived.empty())
            patch["zip_download_list"].push_back(offerFile("archive", makeZip(archived)));
        for (const std::string& path : removed)
            patch["delete"].push_back({{"config_path", path}});
        const std::lock_guard lock(mutex_);
        return instructions["patch"].emplace_back(patch);
    }

    /// Offers a change of settings, with an id of its own.
    void offerSetting(const std::string& key, int value) {
        const std::lock_guard lock(mutex_);
        instructions["key_value"].push_back(
            {{"id", key + std::to_string(value)},
             {"key_value", {{{"key", key}, {"value", std::to_string(value)}, {"type", "int"}}}}});
    }

    /// Withdraws all offers. What an app has already, it keeps.
    void clear() {
        const std::lock_guard lock(mutex_);
        instructions = Json::object();
        files_.clear();
    }

    /// Returns the entry of a download list for a file with this content.
    Json offerFile(const std::string& id, const std::string& content) {
        const std::lock_guard lock(mutex_);
        files_["/" + id] = content;
        return {{"file_id", id},
                {"url", server_.url("/" + id)},
                {"md5", engine::md5(content.data(), content.size())}};
    }

    /// Makes the downloads of a file fail from now on.
    void loseFile(const std::string& id) {
        const std::lock_guard lock(mutex_);
        files_.erase("/" + id);
    }

    /// Returns the file at `path`, or "" if there is none.
    std::string contentOf(const std::string& path) const {
        const std::lock_guard lock(mutex_);
        const auto found = files_.find(path);
        return found == files_.end() ? "" : found->second;
    }

    /// Returns what the app has asked: the paths and contents of requests for instructions.
    std::vector<HttpServer::Request> questions() const {
        std::vector<HttpServer::Request> found;
        for (const HttpServer::Request& request : server_.requests()) {
            if (request.method == "POST")
                found.push_back(request);
        }
        return found;
    }

    /// Returns how often a file was requested.
    size_t downloadsOf(const std::string& id) const {
        size_t count = 0;
        for (const HttpServer::Request& request : server_.requests())
            count += request.path == "/" + id;
        return count;
    }

    Json instructions = Json::object();

private:
    HttpServer::Answer answer(const HttpServer::Request& request) const {
        const std::lock_guard lock(mutex_);
        if (request.method == "POST")
            return {.body = compactJsonText(instructionsFor(request))};
        const auto found = files_.find(request.path);
        if (found == files_.end())
            return {.status = 404, .body = "no such file"};
        return HttpServer::file(request, found->second);
    }

    Json instructionsFor(const HttpServer::Request& request) const {
        Json question;
        parseJsonText(request.body, &question);
        const Json::array_t& installed = jsonArray(question, "applied_hotfix_patch_info");
        Json answer = instructions;
        if (answer.contains("patch"))
            std::erase_if(answer["patch"].get_ref<Json::array_t&>(), [&](const Json& patch) {
                return std::any_of(installed.begin(), installed.end(), [&](const Json& each) {
                    return each["id"] == patch["patch_name"] && each["ver"] == patch["to_version"];
                });
            });
        return answer;
    }

    mutable std::mutex mutex_;
    Files files_;
    HttpServer server_;  ///< ends first, because its threads use the other members
};
