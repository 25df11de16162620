/*
 * Checks how the source of an install is read, ranked and kept. Referrer texts and replies of the
 * attribution service are parsed into AdSource records, which know their priority, their network
 * and a short form of their deep link. AdSourceData writes them to the settings as JSON, with one
 * record for each source type and a separate one for the best source, and keeps a log of limited
 * length beside them. Broken input has to leave default values.
 */
#include "torvex_sdk/TorvexClass/AdSource/AdSource.h"

#include <gmock/gmock.h>

#include "tests/tools/MemorySettings.h"
#include "torvex_sdk/TorvexClass/AdSource/AdSourceData.h"
#include "torvex_sdk/TorvexClass/AdSource/Referrer.h"
#include "torvex_sdk/TorvexClass/AdSource/S2SReply.h"

using namespace adsource;

namespace {

// ---- Referrers

TEST(ReferrerTest, AParameterEndsAtTheNextOne) {
    EXPECT_EQ(readUrlParam("a=1&b=2", "b"), "2");
    EXPECT_EQ(readUrlParam("a=1&b=2", "a"), "1");
    EXPECT_EQ(readUrlParam("a=1&b=2", "c"), "");
    EXPECT_EQ(readUrlParam("a=&b=2", "a"), "");
    // The search is for the plain text "b=", and its first match lies within "ab=1". The value
    // ends at the next "&".
    EXPECT_EQ(readUrlParam("ab=1&b=2", "b"), "1");
    EXPECT_EQ(readUrlParam("b=%20+", "b"), "%20+");
}

TEST(ReferrerTest, GooglePlayNamesTheChannelInManyWays) {
    // Position and order matter. The Facebook link and "gclid" count at the start of the text
    // only, a filled utm_source goes before the link's own channel, and "adsplayload" needs a
    // value that starts with "CAE". The last text is given its length, because its first byte is
    // zero.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"utm_source=google-play&utm_medium=organic", "google-play"},
        {"orvgame://fb.com?pid=1", "facebook"},
        {"x=orvgame://fb.com?pid=1", ""},
        {"orvgame://fb.com?utm_source=other", "other"},
        {"utm_source=&x=mat_click_id", "mat_click_id"},
        {"adsplayload=CAEabc", "adsplayload"},
        {"adsplayload=abc", ""},
        {"campaigntype=a&network=x", "campaigntype=a"},
        {"pcampaignid=inline|youtubeads", "youtubeads"},
        {"gclid=abc", "gclid"},
        {"x=1&gclid=abc", ""},
        {std::string("\0\xff=&%", 5), ""},
    };
    for (const auto& [referrer, channel] : cases)
        EXPECT_EQ(parseGoogleReferrerBoradcast(referrer), channel) << referrer;
}

TEST(ReferrerTest, ADeepLinkOfFacebookHasTwoForms) {
    const auto parse = [](const std::string& referrer) {
        AdSource source;
        parseFacebookApiReferrer(referrer, &source);
        return source;
    };
    const std::string creative =
        "orvgame://fb.com?pid=p&creative_name=c&country=US&ecpm=2.5x&price=1&video=v&campaign_id=7";
    // With a creative_name, the price comes from ecpm, where "2.5x" is read up to the x, and the
    // whole link is kept. Without one, as in the next case, video and price are used, ecpm is
    // ignored and no link is kept.
    EXPECT_EQ(parse(creative), (AdSource{.subChannelFrom = "p",
                                         .subChannelCreative = "c",
                                         .country = "US",
                                         .price = 2.5,
                                         .campaignId = "7",
                                         .fbDeeplink = creative}));
    EXPECT_EQ(parse("orvgame://fb.com?pid=p&ecpm=2&price=1&video=v"),
              (AdSource{.subChannelFrom = "p", .subChannelCreative = "v", .price = 1}));
    // A price that is not a finite number leaves the record as it was.
    EXPECT_EQ(parse("orvgame://fb.com?price=nan"), AdSource());
    EXPECT_EQ(parse("orvgame://fb.com?price=1e999"), AdSource());
    EXPECT_EQ(parse("https://fb.com?pid=p"), AdSource());
}

// ---- Records

TEST(AdSourceTest, SomeSourcesAreMoreReliableThanOthers) {
    const auto priority = [](int fromType, const char* channel) {
        return AdSource{.fromType = static_cast<AdSourceFromType>(fromType), .channel = channel}
            .getPriority();
    };
    std::vector<int> priorities;
    for (const int type : {0, 1, 2, 3, 4, 5, 6, 7, 99, -1})
        priorities.push_back(priority(type, "unityads"));
    // The results follow the order of the types above, so type 4 ranks highest with 6. Type 7 and
    // the two unknown numbers get 0.
    EXPECT_THAT(priorities, testing::ElementsAre(4, 2, 1, 1, 6, 3, 5, 0, 0, 0));
    // A Google referrer rises from 1 to 4 if its channel is "facebook", in exactly this spelling.
    EXPECT_EQ(priority(FROM_GOOGLE_REFERRER, "facebook"), 4);
    EXPECT_EQ(priority(FROM_GOOGLE_REFERRER, "Facebook"), 1);
    EXPECT_EQ(priority(FROM_FACEBOOK_CONTENT_PROVIDER, "facebook"), 5);
}

TEST(AdSourceTest, AChannelBelongsToANetwork) {
    // An empty channel has a number of its own, 13. A name that matches no network gets 12, and
    // one space at the end is enough for that.
    const std::pair<std::string, int> cases[] = {
        {"", 13}, {"facebook", 0}, {"(not%20set)", 0}, {"Applovin", 8}, {"applovin", 8}, {"applovin ", 12},
    };
    for (const auto& [channel, platform] : cases)
        EXPECT_EQ(AdSource{.channel = channel}.getChannelPlatform(), platform) << channel;
}

TEST(AdSourceTest, ALongDeepLinkLosesWhatIsKnownAlready) {
    const auto shorten = [](const std::string& link) {
        return AdSource{.subChannelFrom = "from", .subChannelCreative = "creative", .fbDeeplink = link}
            .getProcessedFbDeeplink();
    };
    const std::string prefix = "orvgame://fb.com";
    const std::string rest(90, 'x');
    // Up to 100 characters a link stays as it is.
    EXPECT_EQ(shorten(std::string(100, 'x')), std::string(100, 'x'));
    EXPECT_EQ(shorten(std::string(101, 'x')), std::string(99, 'x'));
    EXPECT_EQ(shorten(prefix + rest), rest);
    EXPECT_EQ(shorten(prefix + "pid=from" + rest), "pid=from" + rest);
    EXPECT_EQ(shorten(prefix + "pid=from&video=creative" + rest), "pid=from" + rest);
    // Parts are removed until the link is short enough. Without the prefix it has 124 characters,
    // and without the creative 101, which is still too long, so "pid=from" goes too and 93 remain.
    // In the case above, 98 were left after the creative, so the pid could stay.
    EXPECT_EQ(shorten(prefix + "pid=from&creative_name=creative&xx" + rest), "&xx" + rest);
}

// ---- The store

class AdSourceDataTest : public testing::Test {
protected:
    std::string text(const char* key) { return std::get<std::string>(settings.values[key]); }

    MemorySettings settings;
    AdSourceData* const data = AdSourceData::getInstance();
};

TEST_F(AdSourceDataTest, ARecordSurvivesARestart) {
    const AdSource source{FROM_ADJUST, "a\"b", "from", "creative", "DE", 0.1F, "7", "orvgame://"};
    data->saveAdSource(source);
    // The key ends with the number of the source type. The price is a float that is written as a
    // double, which shows the digits that 0.1F really has.
    EXPECT_EQ(text("asd213_b1_5"),
              R"({"c": "DE", "ch": "a\"b", "cmpid": "7", "fbdl": "orvgame://", "ft": 5, )"
              R"("p": 0.10000000149011612, "scc": "creative", "scf": "from"})");
    EXPECT_EQ(data->getSource(FROM_ADJUST), source);
    EXPECT_EQ(data->getSource(FROM_FACEBOOK_API), AdSource());
    // Saving a source does not make it the best one. That record has its own key and is saved
    // separately.
    EXPECT_EQ(data->getMaxPrioritySource(), AdSource());
    data->saveMaxPrioritySource(source);
    EXPECT_EQ(data->getMaxPrioritySource(), source);
}

TEST_F(AdSourceDataTest, DamagedRecordsReadAsFarAsTheyGo) {
    for (const char* const useless : {"", "{", "[]", "{}", "7", R"({"ch": "facebook"})", R"({"ft": "0"})"}) {
        settings.values["asd213_z1"] = std::string(useless);
        EXPECT_EQ(data->getMaxPrioritySource(), AdSource()) << useless;
    }
    // A valid "ft" makes the record usable. Fields of the wrong kind, here "scf" and "p", keep
    // their defaults.
    settings.values["asd213_z1"] = std::string(R"({"ft": 3, "ch": "push", "scf": 7, "p": null})");
    EXPECT_EQ(data->getMaxPrioritySource(), (AdSource{.fromType = FROM_GOOGLE_REFERRER, .channel = "push"}));
}

// Players of that country were once stored with a code that is no country's, and never asked for consent.
TEST_F(AdSourceDataTest, CzechiaIsMended) {
    data->saveMaxPrioritySource({.fromType = FROM_GOOGLE_S2S, .country = "CS"});
    EXPECT_EQ(data->getMaxPrioritySource().country, "CZ");
}

TEST_F(AdSourceDataTest, TheLogEndsWhenItIsFull) {
    EXPECT_TRUE(data->isLogSynched());
    // Tag, separator and text make 3 + 3 + 494 = 500 characters, which still fit. With 495 the
    // entry is cut to 499 and "_cutted" is added, which leaves 493 of the text.
    data->addAndSaveLog("tag", std::string(494, 'x'));
    EXPECT_EQ(data->getSourceLogString(), "@@_@@tag@_@" + std::string(494, 'x'));
    EXPECT_FALSE(data->isLogSynched());
    data->addAndSaveLog("tag", std::string(495, 'y'));
    EXPECT_THAT(data->getSourceLogString(), testing::EndsWith("@_@" + std::string(493, 'y') + "_cutted"));

    settings.values["adsource_logs2"] = std::string(1999, 'x');
    // The length is checked before the entry is added, so the log may grow from 1999 to 2008
    // characters. After that, entries are dropped and the synched mark stays set.
    data->addAndSaveLog("last");
    EXPECT_EQ(data->getSourceLogString(), std::string(1999, 'x') + "@@_@@last");
    data->setLogSynched(true);
    data->addAndSaveLog("lost");
    EXPECT_EQ(data->getSourceLogString(), std::string(1999, 'x') + "@@_@@last");
    EXPECT_TRUE(data->isLogSynched());
}

// ---- The maker's attribution service

TEST(S2SReplyTest, HasAShortAndALongForm) {
    // Six values are the short form and nine the long one, which puts the creative, the country
    // and the price between the subchannel and the campaign.
    const S2SReply shortReply(R"({"status": 1, "data": ["ch", "from", "7", "gamer", "game", "1700000000"]})");
    EXPECT_TRUE(shortReply.isAccepted && shortReply.isComplete);
    EXPECT_EQ(
        shortReply.source,
        (AdSource{.fromType = FROM_S2S_API, .channel = "ch", .subChannelFrom = "from", .campaignId = "7"}));
    // A value of the wrong kind, such as the 5, counts as empty. The price is read as far as it is
    // a number, and an empty install time becomes 0.
    const S2SReply longReply(
        R"({"status": 1, "data": ["ch", 5, "creative", "US", "1.5abc", "7", "gamer", "game", ""]})");
    EXPECT_EQ(longReply.source, (AdSource{.fromType = FROM_S2S_API,
                                          .channel = "ch",
                                          .subChannelCreative = "creative",
                                          .country = "US",
                                          .price = 1.5,
                                          .campaignId = "7"}));
    EXPECT_EQ(shortReply.installTime, 1'700'000'000);
    EXPECT_EQ(longReply.installTime, 0);
    for (const S2SReply& reply : {shortReply, longReply}) {
        EXPECT_EQ(reply.unityGamerId, "gamer");
        EXPECT_EQ(reply.unityGameId, "game");
    }
}

TEST(S2SReplyTest, AnythingElseIsAFailureOrIncomplete) {
    // The status has to be the whole number 1. Text, true and 1.5 are refused.
    for (const char* const failure : {"", "NETWORK_FAIL", "{", "[1]", "1", R"({"status": "1"})",
                                      R"({"status": true})", R"({"status": 1.5})"})
        EXPECT_FALSE(S2SReply(failure).isAccepted) << failure;
    for (const char* const incomplete : {R"({"status": 1})", R"({"status": 1, "data": {"0": ""}})",
                                         R"({"status": 1, "data": [1,2,3,4,5,6,7]})"}) {
        const S2SReply reply(incomplete);
        EXPECT_TRUE(reply.isAccepted && !reply.isComplete) << incomplete;
    }
    // The reply has the six values of the short form, so it is the length of the gamer ID that
    // makes it incomplete.
    const std::string longId(1001, 'x');
    EXPECT_FALSE(
        S2SReply(R"({"status": 1, "data": ["ch", "", "", ")" + longId + R"(", "", ""]})").isComplete);
}

}  // namespace
