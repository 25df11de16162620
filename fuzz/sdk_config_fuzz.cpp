/*
 * Feeds one input to the SDK's configuration readers. It first installs an asset source that
 * answers any path with the input, so that readers which open files themselves receive it. The ad
 * sections and the event configuration are handed the same text as parsed JSON instead. Loggers
 * are set up, used once and dropped before the remaining readers run.
 */
#include <memory>

#include <spdlog/spdlog.h>

#include "engine/base/Log.h"
#include "engine/files/AssetSource.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtilsReader.h"
#include "torvex_sdk/TorvexClass/analytics/OrvSdkEventConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"
#include "torvex_sdk/TorvexClass/config/TorvexServerConfig.h"
#include "torvex_sdk/TorvexClass/java/IAPUtils.h"
#include "torvex_sdk/TorvexClass/tools/Json.h"
#include "torvex_sdk/TorvexClass/tools/LogManager.h"

namespace {

/// A package in which every file has the same content.
class SameContent : public engine::AssetSource {
public:
    explicit SameContent(std::vector<uint8_t> content) : content_(std::move(content)) {}

    engine::FileInfo inspect(const std::string&) const override {
        return {engine::FileInfo::Kind::File, static_cast<int64_t>(content_.size())};
    }
    engine::FileUtils::Status read(const std::string&, std::vector<uint8_t>* data) const override {
        *data = content_;
        return engine::FileUtils::Status::OK;
    }

private:
    const std::vector<uint8_t> content_;
};

}  // namespace

// Reads the input as each of the SDK's configuration files: "app.txt", "log.json", the ad configuration and
// its sections, which a server may also send, "iap.json" and "sdk_event.json".
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::setLogSink([](int, const char*, const char*) {});
    // Must come before the first reader is constructed. FileUtils is shared, so this also replaces
    // the content of the previous input.
    engine::FileUtils::getInstance()->setAssetSource(
        std::make_shared<SameContent>(std::vector<uint8_t>(data, data + size)));

    const TorvexAppConfig config;
    config.getAdTestGroup();
    config.getGDPRMinLevel();
    config.getBannerRefreshTime("banner");
    config.isUseAdSdk();

    torvex::LogManager loggers;
    // Trace is the lowest level, so the line logged at info level is not filtered out by it.
    loggers.setAllLogMode(spdlog::level::trace);
    spdlog::apply_all([](const std::shared_ptr<spdlog::logger>& logger) { logger->info("a line"); });
    // The registry of spdlog outlives this call and refuses a second logger of the same name, so
    // it is emptied for the next input.
    spdlog::drop_all();

    TorvexServerConfig::getInstance()->reloadConfig();
    Json section;
    // The result is not checked, so the readers below also run when the text is not valid JSON.
    parseJsonText({reinterpret_cast<const char*>(data), size}, &section);
    for (const auto showType : {ad::AdShowType::banner, ad::AdShowType::interstitial, ad::AdShowType::video})
        ad::AdUtilsReader(showType, section).read();
    iap::IAPUtils::getInstance()->loadIAPConfig();
    OrvSdkEventConfig::parse(section);
    return 0;
}
