/*
 * Gives derived tests ads that are already running. The constructor writes the app's settings and
 * the configuration, and SetUp() then passes the consent check, lets 15 seconds go by for the
 * loading and forgets the calls made so far. A derived class with its own SetUp() has to call this
 * one first.
 */
#pragma once

#include "tests/tools/TestAssets.h"
#include "tests/torvex_sdk/ads/AdTest.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdUtils.h"

/// Ads that have started, and have an ad loaded for each placement. The placements "late" are for players who
/// have reached level 10.
class StartedAdsTest : public AdTest {
protected:
    StartedAdsTest() {
        assets.write("app.txt", "version = 3\n");
        // A page names its pools, and a pool its units: the interstitial "page" leads to "admob"
        // and so to the unit "inter". The pages "late" share that pool with "page", so the two
        // differ in the level alone. The banner has two pools, so a second network can stand in
        // for the first.
        assets.write("ad.json", R"({
            "version": "10.0.0", "package": "com.brisvale.test",
            "ad": {
                "platform_ids": [],
                "global": {"showGap": 20, "bci": 30},
                "banners": {
                    "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["banner"]},
                              "fyber": {"preload_strategy": "Static", "ad_unit_list": ["banner 2"]}},
                    "pages": {"banner": {"ctrl": {}, "pools": ["admob", "fyber"]}}},
                "interstitials": {
                    "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["inter"]},
                              "unity": {"preload_strategy": "Static", "ad_unit_list": ["other inter"]},
                              "admob_open": {"preload_strategy": "Static", "ad_unit_list": ["open"]}},
                    "pages": {"page": {"ctrl": {}, "pools": ["admob"]},
                              "other": {"ctrl": {}, "pools": ["unity"]},
                              "open": {"ctrl": {}, "pools": ["admob_open"]},
                              "late": {"ctrl": {"level": 10}, "pools": ["admob"]}}},
                "videos": {
                    "pools": {"admob": {"preload_strategy": "Static", "ad_unit_list": ["video"]},
                              "unity": {"preload_strategy": "Static", "ad_unit_list": ["other video"]}},
                    "pages": {"page": {"ctrl": {}, "pools": ["admob"]},
                              "other": {"ctrl": {}, "pools": ["unity"]},
                              "late": {"ctrl": {"level": 10}, "pools": ["admob"]}}}}})");
    }

    void SetUp() override {
        ad::AdUtils::shared()->passGDPRCheck();
        pass(std::chrono::seconds(15));
        // Drops what was recorded during the start, so that a test sees the calls it causes
        // itself.
        ads.forgetCalls();
    }

    TestAssets assets;
};
