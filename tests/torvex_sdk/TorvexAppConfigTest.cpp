/*
 * Checks how app.txt becomes the values of a TorvexAppConfig. Each test writes a text, lets a
 * config read it and asks the getters. A mistake shows in one of three ways: a single unusable
 * value gives way to a default, mostly with a line in the log; a file or credential the app cannot
 * do without opens a dialog; and a server that must not be asked gets an empty address. Some
 * values are stored at their first use and then outlast later files.
 */
#include "torvex_sdk/TorvexClass/config/TorvexAppConfig.h"

#include <gmock/gmock.h>

#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/TestAssets.h"

namespace {

/// An app whose "app.txt" each test writes.
class TorvexAppConfigTest : public testing::Test {
protected:
    // The empty braces build the config, which reads the file at once, so the text has to be
    // written before.
    TorvexAppConfig read(const std::string& text) const {
        assets_.write("app.txt", text);
        return {};
    }

    /// Returns the texts of the dialogs that end the app.
    std::vector<std::string> complaints() const {
        std::vector<std::string> texts;
        // Argument 0 is the title of the dialog, argument 1 its message.
        for (const FakeJavaSide::Call& call : java_.callsOf("showDialog"))
            texts.push_back(std::get<std::string>(call.arguments[1]));
        return texts;
    }

    TestAssets assets_;
    FakeJavaSide java_;
    MemorySettings settings_;
    LogCapture log_;
};

TEST_F(TorvexAppConfigTest, ReadsEachTypeAndFallsBackOnWhatIsNone) {
    const TorvexAppConfig config = read(R"(version = 3
[ad]
ISUSEADSDK = off
[hot_update]
host = https://updates.example/path?a=b
[s2s_bidding]
bind_special_waterfall_ratio = 0x20
[GDPR]
min_banner_show_level = 3.0
[FacebookBid]
isRefreshFacebook = maybe
[banner_refresh_time]
long = 10.0000000000000000000000000000000000000000000000000000000000000000000
short = 12.5
)");
    // The key is found in spite of its capitals, and "off" is read as false.
    EXPECT_FALSE(config.isUseAdSdk());
    // Only the first "=" divides key and value; the one in the query stays.
    EXPECT_EQ(config.getHotUpdateHost(), "https://updates.example/path?a=b");
    // Hexadecimal numbers are read too: 0x20 is 2 * 16 = 32.
    EXPECT_EQ(config.getBindSpecialWaterfallRatio(), 32);
    // "3.0" is no whole number, so the default 1 counts and not 3.
    EXPECT_EQ(config.getGDPRMinLevel(), 1);
    EXPECT_FALSE(config.isRefreshFacebookAd());
    EXPECT_EQ(config.getBannerRefreshTime("short"), 12.5);
    // The 10 with its long tail of zeros is not accepted. The default 50 takes its place, as it
    // does for the empty name below.
    EXPECT_EQ(config.getBannerRefreshTime("long"), 50);
    EXPECT_EQ(config.getBannerRefreshTime(""), 50);
    EXPECT_EQ(config.getAppType(), "iaa");
    EXPECT_EQ(config.getTiktokAppId(), "");
    EXPECT_TRUE(config.isTestOpen("anything", true));
    // Without a section the caller's default is returned, not the 3 that stands above the
    // sections.
    EXPECT_EQ(config.getConfigLongValue(nullptr, "version", 5), 5);
    EXPECT_EQ(complaints(), std::vector<std::string>());
}

TEST_F(TorvexAppConfigTest, NamesAMistakeWithoutItsValue) {
    // The format leaves nothing but the message, so the log can be compared word for word.
    assets_.write("log.json", R"({"loggers": [{"name": "torvex", "format": "%v", "level": "error"}]})");
    const std::string comment = " has a comment behind its value, which needs a line of its own.\n";
    // Each text comes with the exact log it must cause. A ";" or "#" within a word belongs to the
    // value, but after a space it is reported as a comment. An empty value is no mistake, and a
    // block of several lines ends only at a line that is exactly its end mark, so " END" with a
    // space does not close it.
    const std::pair<const char*, std::string> cases[] = {
        {"[server]\ntracking = https://a.example/;b#c", ""},
        {"[server]\ntracking = https://a.example ; ours", "\"app.txt\": [server] \"tracking\"" + comment},
        {"[GDPR]\nmin_banner_show_level = 7 # or 8",
         "\"app.txt\": [GDPR] \"min_banner_show_level\"" + comment},
        {"[GDPR]\nmin_banner_show_level = seven",
         "\"app.txt\": [GDPR] \"min_banner_show_level\" is no whole number.\n"},
        {"[GDPR]\nmin_banner_show_level =", ""},
        {"[ad]\nisUseAdSdk = perhaps", "\"app.txt\": [ad] \"isUseAdSdk\" is neither true nor false.\n"},
        {"[OrvGoolgLog]\ntoken_key = <<<END\nsecret\n END\n[ad]\nisUseAdSdk = off",
         "\"app.txt\": [OrvGoolgLog] \"token_key\" has no end that stands alone in its line, so the sections "
         "below it are lost.\n"},
        {"[OrvGoolgLog]\ntoken_key = <<<END\nsecret\nEND\n[ad]\nisUseAdSdk = off", ""},
        {"[GDPR]\nmin_banner_show_level 7", "\"app.txt\": Line 4 is skipped, because it has no \"=\".\n"},
        {"[GDPR\n; \n", "\"app.txt\": Line 3 is skipped, because it has no \"]\".\n"},
    };
    for (const auto& [text, line] : cases) {
        const TorvexAppConfig config = read(std::string("\xEF\xBB\xBF; Ours\r\nversion = 3\r\n") + text);
        config.getGDPRMinLevel();
        config.isUseAdSdk();
        EXPECT_EQ(log_.take(), line) << text;
    }
}

TEST_F(TorvexAppConfigTest, AnUpdateWithLostSectionsChangesNothing) {
    TorvexAppConfig config = read("version = 3\n[ad]\nisUseAdSdk = off");
    // "END;" does not close the block, so the [ad] section is lost in it. Since isUseAdSdk is true
    // by default, taking over this file would switch the ads on.
    assets_.write("app.txt", "version = 3\n[OrvGoolgLog]\ntoken_key = <<<END\nEND;\n[ad]\nisUseAdSdk = on");
    config.reload();
    EXPECT_FALSE(config.isUseAdSdk());
}

// One forged answer of the settings' server would be enough to send the player to another app.
TEST_F(TorvexAppConfigTest, ServersWhoseAnswersCanBeForgedAreNotAsked) {
    const TorvexAppConfig config = read(R"(version = 3
[server]
house_ad = https://ads.example
tracking = http://127.0.0.1:8080
sdk_config = http://settings.example
country = country.example
)");
    EXPECT_EQ(config.getServerUrl("house_ad", "/a?b"), "https://ads.example/a?b");
    EXPECT_EQ(config.getServerUrl("tracking", "/a?b"), "http://127.0.0.1:8080/a?b");
    // A server without an entry is simply not used, which is no mistake and is not logged.
    EXPECT_EQ(config.getServerUrl("statistics", "/a?b"), "");
    EXPECT_EQ(log_.take(), "");
    // One address has plain HTTP, the other no scheme at all. Both are refused at each call but
    // logged only at the first, even when the path differs.
    for (const char* const server : {"sdk_config", "country"}) {
        EXPECT_EQ(config.getServerUrl(server, "/a?b"), "");
        EXPECT_THAT(log_.take(), testing::HasSubstr(config.getServerAddress(server)));
        EXPECT_EQ(config.getServerUrl(server, "/c"), "");
        EXPECT_EQ(log_.take(), "") << "one line is enough";
    }
}

TEST_F(TorvexAppConfigTest, TheTokenOfTheEventLogIsSentToNoPlainServer) {
    const std::string settings = "version = 3\n[OrvGoolgLog]\nupload_url = ";
    EXPECT_EQ(read(settings + "https://log.example").getLoggingUploadUrl(), "https://log.example");
    EXPECT_EQ(log_.take(), "");
    // The caller gets an empty address, so it has nowhere to send the token.
    EXPECT_EQ(read(settings + "http://log.example").getLoggingUploadUrl(), "");
    EXPECT_THAT(log_.take(), testing::HasSubstr("http://log.example"));
}

TEST_F(TorvexAppConfigTest, MissingCredentialEndsTheAppAtEachCall) {
    const TorvexAppConfig config = read("version = 3\n[gs2s]\ngoogleS2SLinkId = 17\n");
    EXPECT_EQ(config.getGoogleS2SLinkId(), "17");
    // Both calls open a dialog and return an empty text. Callers have to cope with that, as the
    // app runs on until the button is pressed.
    EXPECT_EQ(config.getGoogleS2SDeviceToken(), "");
    EXPECT_EQ(config.getGoogleS2SDeviceToken(), "");
    EXPECT_EQ(complaints(), std::vector<std::string>(2, "请在app.ini中配置google s2s的token"));
}

TEST_F(TorvexAppConfigTest, InstallKeepsItsFirstVersionForAttribution) {
    const TorvexAppConfig config = read("version = 3\n");
    // The file names no version, so the app's own, 12, is stored at this first call and outlasts
    // the update to 13.
    EXPECT_EQ(config.getAdSourceStartAppVersion(), 12);
    java_.answer("getAppVersion", 13);
    EXPECT_EQ(config.getAdSourceStartAppVersion(), 12);
}

TEST_F(TorvexAppConfigTest, LaterFileDoesNotChangeTheVersionForAttribution) {
    // The 4 is stored when it is first asked for, so the 9 of the later file comes too late.
    EXPECT_EQ(read("version = 3\nadSourceStartAppVersion = 4").getAdSourceStartAppVersion(), 4);
    EXPECT_EQ(read("version = 3\nadSourceStartAppVersion = 9").getAdSourceStartAppVersion(), 4);
}

TEST_F(TorvexAppConfigTest, TestGroupsAreAList) {
    // In "2,,2,x" what is no number leaves a 0 and the repeated 2 is merged, which gives {0, 2}. A
    // comma at the end adds no 0.
    const std::pair<const char*, std::set<int>> cases[] = {
        {"[ab_test]\ngroup = 1, 2,3", {1, 2, 3}},
        {"[ab_test]\ngroup = 2,,2,x", {0, 2}},
        {"[ab_test]\ngroup = 5,", {5}},
        {"[ab_test]\ngroup =", {}},
        {"", {}},
    };
    for (const auto& [text, groups] : cases)
        EXPECT_EQ(read(text).getAdTestGroup(), groups) << text;
}

TEST_F(TorvexAppConfigTest, UnusableFileEndsTheApp) {
    // The version has to be the whole number 3 and stand above the first section.
    for (const char* text :
         {"version = 2", "version = 3.0", "[app]\nversion = 3", "[app]\ntype = iap", "rubbish"}) {
        // Each text must cause exactly one dialog of its own.
        java_.forgetCalls();
        read(text);
        EXPECT_EQ(complaints(), std::vector<std::string>{"当前SDK需要版本号为3的配置文件，请查看文档"})
            << text;
    }
}

TEST_F(TorvexAppConfigTest, MissingFileEndsTheApp) {
    // A config without a file still answers with its defaults.
    EXPECT_TRUE(TorvexAppConfig().isUseAdSdk());
    // Only the first dialog is compared, so others may follow it.
    EXPECT_EQ(complaints().front(), "未能读取app.txt配置文件");
}

}  // namespace
