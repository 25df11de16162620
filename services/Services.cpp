/*
 * Plays the servers that the game talks to. A constant table maps a path and an action to a
 * subject and a reply: answer() uses it to reply, and take() uses it to record what was asked,
 * perhaps spoil the answer, and tell the listener. The records, the seed, the turn count and the
 * listener are guarded by mutex_, since requests may arrive while a test calls the other methods.
 * settings() and makePackage() point the game at these servers.
 */
#include "services/Services.h"

#include <algorithm>
#include <filesystem>
#include <random>

#include <fmt/format.h>

#include "content/Script.h"
#include "engine/base/Base64.h"
#include "engine/schedule/Clock.h"
#include "services/HouseAd.h"
#include "tests/tools/Gzip.h"
#include "torvex_sdk/TorvexClass/tools/Payload.h"
#include "torvex_sdk/TorvexClass/tools/UrlEncodeHelper.h"

namespace fs = std::filesystem;

namespace {

// The engine's clock is used and not the system's, so replies agree with the time that the game
// sees. Fractions of a second are cut off.
long now() {
    return static_cast<long>(engine::wallTime());
}

// In a format string, doubled braces stand for one, so the result looks like {"data":1000}.
std::string timeReply() {
    return fmt::format(R"({{"data":{}}})", now());
}

std::string timeAndAddressReply() {
    return fmt::format(R"({{"client_ip":"127.0.0.1","unixtime":{}}})", now());
}

/// Unity Ads has brought the player.
std::string sourceReply() {
    // The time fills the last entry, inside quotes, so it arrives as text.
    return fmt::format(
        R"({{"status":1,"data":["unityads","sample","","US","0.5","campaign","gamer","game","{}"]}})", now());
}

/// The app asks for the next token an hour before this one expires.
std::string tokenReply() {
    // If the time is 10000, expires_in is 7200 and timestamp_expire is 13600, one hour ahead and
    // not two.
    constexpr int hour = 3600;
    const long time = now();
    return fmt::format(
        R"({{"access_token":"sample","timestamp_get":{},"expires_in":{},"timestamp_expire":{}}})", time,
        2 * hour, time + hour);
}

std::string floorsReply() {
    const std::string floors = R"({"banner":0.1,"inter":2,"video":3})";
    return engine::encodeBase64(reinterpret_cast<const uint8_t*>(floors.data()), floors.size());
}

constexpr const char* accepted = R"({"status":1})";
// Shared by the table, the settings and answer(), which have to agree on it.
constexpr const char* tokenPath = "/token";

/// One thing that the game asks or tells, and the reply.
struct Service {
    // Compared as a prefix of the request's path.
    const char* path;
    // Empty matches whatever the request carries.
    const char* act;  ///< "act=" and the number in the query or the body, for paths that take several actions
    // The key under which contentsOf() finds the recorded requests.
    const char* subject;
    const char* reply = accepted;
    // For replies that depend on the time or have to be encoded first. Null means that `reply` is
    // sent.
    std::string (*makeReply)() = nullptr;  ///< takes the place of `reply`
    bool isCompressed = false;
};

constexpr const char* houseAdPath = "/newPush/www/wwwroot/gateway.php";
constexpr const char* playerPath = "/statistics/www/wwwroot/gateway.php";
constexpr const char* behaviourPath = "/other/www/wwwroot/gateway.php";
constexpr const char* levelPath = "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php";
constexpr const char* returnPath = "/remain/www/wwwroot/gateway.php";
constexpr const char* sourcePath = "/adtrack/www/wwwroot/gateway.php";

// The first match counts, so an entry whose path begins with another entry's path has to stand
// before it. An action means something only together with its path: act=114 asks for the source at
// one and reports purchases at another. The token's entry supplies just the subject, because
// answer() handles that path before it looks here.
constexpr Service services[] = {
    {houseAdPath, "act=106", "house ads: list"},
    {houseAdPath, "act=105", "house ads: show or click"},
    {"/adtrack/www/wwwroot/push/tracking.php", "", "house ads: click"},
    {"/hot-update/OnStart", "", "hot update: question at the start"},
    {"/hot-update/Normal", "", "hot update: question"},

    {sourcePath, "act=114", "source: which ad brought the player?", "", sourceReply},
    {sourcePath, "act=112", "source: another one is better"},
    {returnPath, "act=307", "source: report"},

    {playerPath, "act=109", "player: report", accepted, nullptr, true},
    {playerPath, "act=113", "player: record", accepted, nullptr, true},
    {playerPath, "act=111", "player: props", accepted, nullptr, true},
    {playerPath, "act=114", "player: purchases", accepted, nullptr, true},
    {playerPath, "act=115", "player: is there a network?", accepted, nullptr, true},
    {behaviourPath, "act=501", "player: device"},
    {behaviourPath, "act=502", "player: session"},
    {behaviourPath, "act=503", "player: attempt at a level"},
    {behaviourPath, "act=301", "player: clicks ads"},
    {returnPath, "act=303", "returns: what time is it?", "", timeReply},
    {returnPath, "act=305", "returns: day"},
    {returnPath, "act=304", "returns: report"},

    {levelPath, "act=203", "levels: report"},
    {levelPath, "act=301", "levels: replay"},

    {"/adsaccount/www/gateway.php", "act=105", "ads: settings"},
    {"/adsaccount/www/getCountry.php", "", "ads: which country is this?", "US"},
    {"/pelmarit/getecpm.php", "", "ads: what are they worth?", "{}"},
    {"/pelmarit/getsmaatoecpm.php", "", "ads: what are they worth at least?", "", floorsReply},
    {"/other/www/wwwroot/testAdPos.php", "", "ads: show", "1"},
    {"/other/www/wwwroot/testAdPosDay.php", "", "ads: shows of a day", "1"},
    {"/dudi.log", "", "ads: encrypted price"},
    {"/bid", "", "ads: request for bids", R"({"results":[]})"},

    {"/api/ip", "", "conversions: what time is it?", "", timeAndAddressReply},
    {"/pagead/conversion/app/1.0", "", "conversions: Google Ads",
     R"({"ad_events":[],"errors":[],"attributed":false})"},
    {"/v1/events", "", "conversions: Unity Ads"},

    {tokenPath, "", "event log: token"},
    {"/v2/entries:write", "", "event log: events", "{}"},
};

/// Returns null for a request that the game doesn't make, and for the download of a file.
const Service* findService(const HttpServer::Request& request) {
    // The action has to be the first parameter of the query or of the body, because only their
    // beginnings are compared.
    const auto found = std::find_if(std::begin(services), std::end(services), [&](const Service& service) {
        return request.path.starts_with(service.path) &&
               (request.query.starts_with(service.act) || request.body.starts_with(service.act));
    });
    return found == std::end(services) ? nullptr : found;
}

/// Returns the data of a request as text, whichever way it was packed.
std::string unpack(const HttpServer::Request& request) {
    // A body takes precedence over the query.
    const std::string& text = request.body.empty() ? request.query : request.body;
    constexpr std::string_view mark = "data=";
    const size_t start = text.find(mark);
    if (start == std::string::npos)
        return request.body.empty() ? UrlEncodeHelper::url_decode(text) : text;
    // In "act=109&data=abc&x=1" the mark is at 8 and the next "&" at 16, so 16 - 8 - 5 = 3
    // characters are taken from 13 on. Without a further "&" the length becomes huge, and substr()
    // stops at the end of the text.
    const std::string data = text.substr(start + mark.size(), text.find('&', start) - start - mark.size());
    const std::string unscrambled = unscramblePayload(data);
    // An empty result means that the data wasn't scrambled, so it is read as plain URL encoding.
    return unscrambled.empty() ? UrlEncodeHelper::url_decode(data) : unscrambled;
}

/// Makes some answers fail, in one of the ways that clients have to live with.
void spoilAtRandom(std::seed_seq seeds, HttpServer::Answer* answer) {
    // Equal seeds give equal rolls, which makes a failure repeatable.
    std::mt19937 random(seeds);
    const auto roll = [&random](size_t count) { return random() % count; };
    constexpr unsigned failureInterval = 5;
    // Only a roll of 0 out of 0 to 4 goes on, so about one answer in five is spoiled.
    if (roll(failureInterval) > 0)
        return;
    switch (roll(6)) {
        // The whole answer is replaced, including its body and any delay.
        case 0:
            *answer = {.status = 503, .body = "out of order"};
            break;
        // A body of 12 bytes gives a cut from 0 to 111, so the cut may also lie beyond the body's
        // length.
        case 1:
            answer->cutAfter = roll(answer->body.size() + 100);
            break;
        // The length stays right and only the content is garbage.
        case 2:
            std::generate(answer->body.begin(), answer->body.end(), [&] { return char(roll(256)); });
            break;
        // The added 1 lets the body keep its full length and avoids a division by zero if it is
        // empty.
        case 3:
            answer->body.resize(roll(answer->body.size() + 1));
            break;
        // The delay is 1 to 20 seconds, and the answer still arrives whole.
        case 4:
            answer->delay = std::chrono::seconds(1 + roll(20));
            break;
        // Longer than the longest delay above, and then nothing of the answer comes.
        default:
            answer->delay = std::chrono::seconds(25);
            answer->cutAfter = 0;
    }
}

// The sizes are written by hand and have to match the picture files, because the sprite sheets are
// made from them. The front has the size of the scene's wrapper.
HouseAd honeyValley() {
    const fs::path pictures = BRISVALE_SERVICES_PICTURES;
    return {.name = "honey_valley",
            .background = {content::readFile(pictures / "honey_valley.png"), 860, 1400},
            .icon = {content::readFile(pictures / "honey_valley_icon.png"), 120, 120},
            .front = {content::readFile(pictures / "honey_valley_front.png"), 640, 1136}};
}

}  // namespace

// Only the top level is walked, so a folder is linked as a whole and a change must name a
// top-level file. Changed files are not linked, because writing them could follow the link and
// alter the source. The links keep the path as given, so `source` should be absolute. Creating a
// link fails if the package already has that name.
void fillPackage(const std::string& source, const std::string& package,
                 const std::map<std::string, std::string>& changes) {
    for (const fs::directory_entry& asset : fs::directory_iterator(source)) {
        const std::string name = asset.path().filename();
        if (!changes.contains(name))
            fs::create_symlink(asset.path(), fs::path(package) / name);
    }
    for (const auto& [name, bytes] : changes)
        content::writeFile(fs::path(package) / name, bytes);
}

// The handlers keep `this`, so the object has to stay where it is while the servers run. Only
// others_ gets its replies from the table, but take() sees the requests of the whole list.
Services::Services() {
    others_.answerBy([this](const HttpServer::Request& request) { return answer(request); });
    for (HttpServer* const server : servers())
        server->intercept([this](const auto& request, auto* answer) { take(request, answer); });

    const HouseAd ad = honeyValley();
    // The offer needs the address that the server gives to the archive, so the archive is added
    // first.
    const std::string url = houseAds_.addArchive(ad.name + ".zip", {.body = ad.makeArchive()});
    houseAds_.offer({{"com.brisvale.honey_valley", ad.name, url}});
}

// The text is appended to an existing file, and its leading line break keeps the section apart
// from a last line without one. The named services share one address, because the table tells them
// apart by path.
std::string Services::settings() const {
    std::string text = "\n[server]\nhouse_ad = " + houseAds_.url() + "\n";
    for (const char* const name :
         {"tracking", "statistics", "user_statistics", "sdk_config", "level_statistics", "retention",
          "google_ads", "unity_ads", "time_service", "ad_worth", "country", "ad_log"})
        text += std::string(name) + " = " + others_.url() + "\n";
    // END follows the key's text directly, so that text has to bring its own final line break.
    return text + "[hot_update]\nhost = " + patches_.url() +
           "\n[gs2s]\nisRequestGoogleS2S = true\ngoogleS2SToken = sample\ngoogleS2SLinkId = sample\n"
           "[s2s_bidding]\norv_server_host = " +
           others_.url() +
           "\ns2s_bidding_path = bid\nfirebase_project_id = brisvale\nvalidation_letters = abc\n"
           "[OrvGoolgLog]\ntype = logging_all\nproject_id = brisvale\nupload_url = " +
           others_.url() + "\ntoken_url = " + others_.url(tokenPath) +
           "\ntoken_letters = abc\ntoken_key = <<<END\n" + tokenKey_.pem() + "END\n";
}

void Services::makePackage(const std::string& source, const std::string& package,
                           std::map<std::string, std::string> changes) const {
    // `changes` is a copy, so the caller's map stays as it is. An entry for this file in it is
    // replaced.
    constexpr const char* settingsFile = "app.txt";
    // A key that the file has twice has its last value.
    changes[settingsFile] = content::readFile(fs::path(source) / settingsFile) + settings();
    fillPackage(source, package, changes);
}

// Takes effect from the next request that take() handles.
void Services::failAtRandom(unsigned seed) {
    const std::lock_guard lock(mutex_);
    seed_ = seed;
}

void Services::passTime(std::chrono::milliseconds time) {
    {
        // The lock ends before the servers are called, because their requests lead to take(),
        // which locks the same mutex.
        const std::lock_guard lock(mutex_);
        turns_++;
    }
    for (HttpServer* const server : servers())
        server->passTime(time);
}

// Replaces the previous listener, and an empty function turns it off. take() calls it with mutex_
// held, so it should not call methods of this class that lock it.
void Services::listen(std::function<void(const Request&)> listener) {
    const std::lock_guard lock(mutex_);
    listener_ = std::move(listener);
}

// The contents come unpacked and in the order of arrival. For the subject "download" they are the
// requested paths.
std::vector<std::string> Services::contentsOf(const std::string& subject) const {
    const std::lock_guard lock(mutex_);
    std::vector<std::string> contents;
    for (const Request& request : requests_) {
        if (request.subject == subject)
            contents.push_back(request.content);
    }
    return contents;
}

// The turn count and the seed are kept, so failures go on as before.
void Services::forgetRequests() {
    for (HttpServer* const server : servers())
        server->forgetRequests();
    const std::lock_guard lock(mutex_);
    requests_.clear();
}

// Uses nothing that mutex_ guards, and so needs no lock. The token is the one reply that is
// encrypted, and its path has to match exactly here, not just at the beginning.
HttpServer::Answer Services::answer(const HttpServer::Request& request) const {
    if (request.path == tokenPath)
        return {.body = tokenKey_.encrypt(tokenReply())};
    const Service* const service = findService(request);
    if (!service)
        return {.status = 404};
    const std::string reply = service->makeReply ? service->makeReply() : service->reply;
    return {.body = service->isCompressed ? gzip(reply) : reply};
}

// The table is constant, so the search can run before the lock is taken.
void Services::take(const HttpServer::Request& request, HttpServer::Answer* answer) {
    const Service* const service = findService(request);
    const std::lock_guard lock(mutex_);
    requests_.push_back(service ? Request{service->subject, unpack(request)}
                                : Request{"download", request.path});
    const std::string& subject = requests_.back().subject;
    // Once time has been passed, requests with the same subject in the same turn share their fate,
    // and trying again helps only after passTime(). Before that, the number of recorded requests
    // takes its place, starting at 1 because the current one is already in the list.
    const auto moment = static_cast<unsigned>(turns_ > 0 ? turns_ : requests_.size());
    // std::hash may differ between standard libraries, so a seed repeats its failures only with
    // the same one.
    if (seed_)
        spoilAtRandom({*seed_, static_cast<unsigned>(std::hash<std::string>()(subject)), moment}, answer);
    // The listener hears of the request even if its answer was spoiled.
    if (listener_)
        listener_(requests_.back());
}
