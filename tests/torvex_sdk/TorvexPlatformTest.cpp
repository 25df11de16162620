#include "torvex_sdk/TorvexClass/java/TorvexPlatform.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <memory>
#include <thread>

#include <nlohmann/json.hpp>

#include "tests/tools/FakeJavaSide.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConditionGameResume.h"

using testing::ElementsAre;

namespace {

class TorvexPlatformTest : public testing::Test {
protected:
    /// Returns the arguments of the last call of a Java method.
    FakeJavaSide::Arguments lastArguments(const std::string& method) const {
        const auto calls = java.callsOf(method);
        return calls.empty() ? FakeJavaSide::Arguments() : calls.back().arguments;
    }

    FakeJavaSide java;
    TorvexPlatform* const platform = TorvexPlatform::getInstance();
    std::vector<std::string> heard;
};

TEST_F(TorvexPlatformTest, KeepsValuesOnTheJavaSide) {
    EXPECT_EQ(TorvexPlatform::getIntForKey("launches", 5), 5);
    TorvexPlatform::setIntForKey("launches", -7);
    EXPECT_EQ(TorvexPlatform::getIntForKey("launches", 5), -7);
    TorvexPlatform::setLongForKey("day", -8);
    EXPECT_EQ(TorvexPlatform::getLongForKey("day", 5), -8);
    EXPECT_EQ(TorvexPlatform::getLongForKey("day"), -8);
    TorvexPlatform::setStringForKey("name", "süß");
    EXPECT_EQ(TorvexPlatform::getStringForKey("name"), "süß");
    EXPECT_FALSE(TorvexPlatform::getBoolForKey("sent"));
    TorvexPlatform::setBoolForKey("sent", true);
    EXPECT_TRUE(TorvexPlatform::getBoolForKey("sent"));
}

TEST(TorvexPlatformWithoutJavaTest, AnswersItsDefaults) {
    EXPECT_EQ(TorvexPlatform::getIntForKey("launches", 5), 0);
    EXPECT_EQ(TorvexPlatform::getAndroidAPIVersion(), 0);
    EXPECT_EQ(TorvexPlatform::getPackageName(), "");
    EXPECT_FALSE(TorvexPlatform::isNetworkAvailable());
    EXPECT_EQ(TorvexPlatform::getGoogleRemoteConfigDouble("rate"), 0);
    TorvexPlatform::getInstance()->showDialog("title", "text", {"OK"}, [](int) { FAIL() << "No dialog"; });
    TorvexPlatform::getInstance()->dialogCallback(0);
}

TEST_F(TorvexPlatformTest, CutsTheInstallTimeToWholeSeconds) {
    for (const auto& [answer, seconds] :
         {std::pair(12.9, 12), std::pair(-0.5, 0), std::pair(1.8e9, 1800000000)}) {
        java.answer("getInstallTime", answer);
        EXPECT_EQ(TorvexPlatform::getInstallTime(), seconds);
    }
}

TEST_F(TorvexPlatformTest, OnlyTheLastDialogIsAnsweredAndOnlyOnce) {
    platform->showDialog("first", "", {}, [&](int) { heard.emplace_back("first"); });
    platform->showDialog("second", "text", {"a", "b", "c", "d"},
                         [&](int button) { heard.push_back("second " + std::to_string(button)); });
    const std::vector<std::string> buttons{"a", "b", "c", "d"};
    EXPECT_THAT(lastArguments("showDialog"),
                ElementsAre(std::string("second"), std::string("text"), buttons));
    platform->dialogCallback(1);
    platform->dialogCallback(0);
    EXPECT_THAT(heard, ElementsAre("second 1"));
}

TEST_F(TorvexPlatformTest, ADialogMayOpenTheNextOne) {
    platform->showDialog("sure?", "", {"yes"}, [&](int) {
        platform->showDialog("really?", "", {"yes"}, [&](int) { heard.emplace_back("really"); });
    });
    platform->dialogCallback(0);
    platform->dialogCallback(0);
    EXPECT_THAT(heard, ElementsAre("really"));
}

TEST_F(TorvexPlatformTest, WhatAReplacedCallbackOwnsMayOpenADialogAsItDies) {
    const auto openLast = [&](void*) {
        platform->showDialog("last", "", {"OK"}, [&](int) { heard.emplace_back("last"); });
    };
    platform->showDialog("first", "", {"OK"}, [owned = std::shared_ptr<void>(nullptr, openLast)](int) {});
    platform->showDialog("second", "", {"OK"}, [&](int) { heard.emplace_back("second"); });
    platform->dialogCallback(0);
    EXPECT_THAT(heard, ElementsAre("last"));
}

TEST_F(TorvexPlatformTest, PressesMayComeWhileTheNextDialogOpens) {
    constexpr int dialogs = 100;
    std::atomic<int> pressed = 0;
    std::thread player([&] {
        while (pressed < dialogs) {
            platform->dialogCallback(0);
            std::this_thread::yield();
        }
    });
    for (int i = 0; i < dialogs; i++) {
        platform->showDialog("", "", {"OK"}, [&](int) { pressed++; });
        while (pressed == i)
            std::this_thread::yield();
    }
    player.join();
    EXPECT_EQ(pressed, dialogs);
}

TEST_F(TorvexPlatformTest, ARequestWithoutCallbackReplacesOnlyThatOfALogin) {
    platform->saveSnapshot(false, "", "", 0, "", 0, 0, [&](const auto&) { heard.emplace_back("saved"); });
    platform->saveSnapshot(false, "", "", 0, "", 0, 0, nullptr);
    platform->saveSnapshotCallback({});
    platform->loadSnapshot("", [&](const auto&) { heard.emplace_back("loaded"); });
    platform->loadSnapshot("", nullptr);
    platform->loadSnapshotCallback({});
    platform->checkGameServiceLoginStatus([&](const auto&) { heard.emplace_back("logged in"); });
    platform->tryGameServiceLogin(nullptr);
    platform->gameServiceLoginCallback({});
    EXPECT_THAT(heard, ElementsAre("saved", "loaded"));
}

TEST_F(TorvexPlatformTest, SavesAGameOfAnyBytes) {
    const std::string data("\0\xFF candy", 8);
    const engine::java::Bytes bytes(data.begin(), data.end());
    for (const bool force : {false, true}) {
        platform->saveSnapshot(force, "a", "b", int64_t{1} << 40, data, 2, 3, nullptr);
        EXPECT_THAT(
            lastArguments(force ? "forceSaveSnapshot" : "saveSnapshot"),
            ElementsAre(std::string("a"), std::string("b"), int64_t{1} << 40, int64_t{2}, int64_t{3}, bytes));
    }
}

TEST_F(TorvexPlatformTest, ReturningFromAStorePageShowsNoAd) {
    const auto resume = ad::AdConditionGameResume::shared();
    for (void (*open)() : {+[] { TorvexPlatform::showMarket("com.example"); },
                           +[] { TorvexPlatform::showMarketForTorvex("com.example"); },
                           +[] { TorvexPlatform::showSelfMarket(); }}) {
        resume->onResume();
        ASSERT_TRUE(resume->isResumeCanShow());
        open();
        EXPECT_FALSE(resume->isResumeCanShow());
    }
}

TEST_F(TorvexPlatformTest, WritesEventParametersAsOneJsonObject) {
    TorvexPlatform::UserLogCustomerEvent("empty", {});
    EXPECT_THAT(lastArguments("EventUserLogCustomerEvent"),
                ElementsAre(std::string("empty"), std::string("{}")));
    TorvexPlatform::UserLogCustomerEvent("full", 0.5f, {{"b", 1}, {"a", "\xFF"}});
    EXPECT_THAT(lastArguments("logFacebookCustomEvent"),
                ElementsAre(std::string("full"), 0.5f, std::string("{\"a\":\"\uFFFD\",\"b\":1}")));
}

}  // namespace
