/*
 * Turns arbitrary bytes into server replies and referrer texts and hands them to the code that
 * parses them. The entry point picks a reader from the table and passes it the rest of the input
 * as a string. Some readers need only survive the parsing, while others check a property of the
 * result and call abort, which the fuzzer records as a crash. The local server, the singletons and
 * the stored worth table outlive one input, so state can carry over to the next input in the same
 * process.
 */
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <iterator>
#include <string>

#include "engine/base/Log.h"
#include "engine/net/HttpClient.h"
#include "engine/net/HttpTransfer.h"
#include "tests/tools/HttpServer.h"
#include "torvex_sdk/TorvexClass/AdSource/Referrer.h"
#include "torvex_sdk/TorvexClass/AdSource/S2SReply.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidPreloader.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBidderFactory.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/WorthTable.h"
#include "torvex_sdk/TorvexClass/TorvexAd/AdFolder.h"
#include "torvex_sdk/TorvexClass/TorvexAd/HouseAdReply.h"
#include "torvex_sdk/TorvexClass/conversions/AdMobResponseEvent.h"
#include "torvex_sdk/TorvexClass/eventlog/OrvLogTokenHandle.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateInstructions.h"
#include "torvex_sdk/TorvexClass/hotupdate/HotUpdateState.pb.h"

namespace {

/// Lets a server send the text as its whole answer.
void readHttp(const std::string& text) {
    // A redirect could lead to another machine.
    if (text.find('\0') != std::string::npos || strcasestr(text.c_str(), "location"))
        return;
    // strcasestr stops at the first NUL, so text with one is refused above: a redirect behind it
    // would go unseen. The server is shared by all inputs and deliberately not destroyed at exit.
    static HttpServer& server = *new HttpServer;
    // The added line end lets short inputs form a whole header: "HTTP/1.1 200 OK\r\n" becomes a
    // status line followed by the blank line that ends the headers.
    server.answer({.raw = text + "\r\n"});
    engine::HttpRequest request;
    request.url = server.url();
    // The result is dropped, because a failed transfer is as acceptable here as a completed one.
    engine::HttpTransfer().run(request, [](std::string_view, uint64_t, int) { return true; });
}

void readToken(const std::string& text) {
    orvlog::OrvLogTokenHandle::readReply(text);
}

// A valid folder must have a name of one path component. A name such as "a/b" aborts, since it
// would reach into another folder.
void readHouseAds(const std::string& text) {
    const HouseAdReply reply(text);
    // The list can be absent, which is not the same as empty, so it is tested before it is
    // dereferenced.
    if (!reply.apps)
        return;
    for (const HouseAdReply::App& app : *reply.apps)
        if (const AdFolder folder(app.archiveUrl);
            folder.isValid() && folder.getName().find('/') != std::string::npos)
            std::abort();
}

void readBids(const std::string& text) {
    // The adapters are requested before the reply is read, so they exist by then. Later inputs ask
    // for the same three again.
    for (const char* const platform : {"admob", "facebook", "amazon"})
        ad::AdBidderFactory::getInstance()->getOrCreateAdapter(ad::AdShowType::interstitial, platform,
                                                               platform);
    ad::AdServerBidPreloader::getInstance()->readReply(text, 1);
}

void readConversion(const std::string& text) {
    // Status 200 and an empty error present the text as the body of a successful response,
    // whatever it contains.
    AdMobResponseEvent::fromResponse({.succeeded = true, .status = 200, .body = text, .error = {}});
}

// One text passes through both referrer parsers, the second working on the source that the first
// one began.
void readReferrer(const std::string& text) {
    adsource::AdSource source{.fromType = adsource::FROM_GOOGLE_REFERRER,
                              .channel = adsource::parseGoogleReferrerBoradcast(text)};
    adsource::parseFacebookApiReferrer(text, &source);
    adsource::AdSource restored;
    // Starting from a default object exposes a field that toJson() leaves out or that is not read
    // back, as the comparison then differs. A deep link of 100 characters passes, one of 101
    // aborts.
    restored.initWithJsonObject(source.toJson());
    if (restored != source || source.getProcessedFbDeeplink().size() > 100)
        std::abort();
}

void readAttribution(const std::string& text) {
    const adsource::S2SReply reply(text);
}

/// Must store what the server says about the values of ads without losing a unit.
void readWorths(const std::string& text) {
    Json values;
    // The parser's result is ignored, so toWorthTable() must cope with whatever a failed parse
    // leaves in the value.
    parseJsonText(text, &values);
    const auto table = ad::toWorthTable<float>(values);
    // Each input stores under the same key, so storing has to replace the previous table: entries
    // left over from a larger one would change the size. Only the number of entries is compared,
    // not their worths.
    ad::storeWorthTable("worths", table);
    if (ad::readWorthTable<float>("worths").size() != table.size())
        std::abort();
}

/// Must leave a record that can be stored and read again, with all folders inside the work folder.
void readPatches(const std::string& text) {
    TXHotUpdate::DownloadState run;
    TXHotUpdate::processInstructions(text, "/work", &run);
    if (!TXHotUpdate::DownloadState().ParseFromString(run.SerializeAsString()))
        std::abort();
    // Normalizing resolves ".." without touching the disk: "/work/a/../../etc" becomes "/etc" and
    // aborts. The slash at the end of the prefix also rejects a neighbour such as "/workshop".
    // Patches without a name are skipped.
    for (const TXHotUpdate::PatchUpdateInfo& patch : run.patches())
        if (!patch.patchname().empty() &&
            !std::filesystem::path(patch.patchfoldername()).lexically_normal().string().starts_with("/work/"))
            std::abort();
}

/// Everything that reads replies of servers, and the links that led to an install. The first byte of an input
/// chooses one.
constexpr void (*readers[])(const std::string&) = {readHttp,        readToken,      readHouseAds,
                                                   readBids,        readConversion, readReferrer,
                                                   readAttribution, readWorths,     readPatches};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    // An empty input has no byte to choose with. Otherwise a first byte of 11 gives 11 % 9 = 2,
    // which is readHouseAds, and an input of one byte passes an empty string. Reordering the table
    // changes which reader a saved input reaches.
    if (size > 0)
        readers[data[0] % std::size(readers)]({reinterpret_cast<const char*>(data) + 1, size - 1});
    return 0;
}
