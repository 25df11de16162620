/*
 * Checks how the units of an ad pool are chosen and in which order they are tried, from plain
 * orders to price levels picked by an XGBoost model. A test writes the parameter files to a fake
 * device, has StrategyConfigUtils read them, creates a strategy by name and plays runs of loads
 * that succeed or fail. Models are trained on the spot, so the right answer is known. The model of
 * a strategy is loaded by a background task, so finishTasks() has to run before the choices of the
 * model can be seen.
 */
#include <gmock/gmock.h>
#include <xgboost/c_api.h>

#include <cmath>
#include <regex>

#include <fmt/format.h>

#include "tests/tools/FakeDevice.h"
#include "tests/tools/FakeJavaSide.h"
#include "tests/tools/HttpServer.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"
#include "tests/tools/SteppedEngine.h"
#include "tests/tools/ZipFile.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/AdConfig.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/StrategyConfigUtils.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/ADSAIterator.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/AlgoReleaseCandidate.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/PreloadStrategy.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

using namespace ad;
using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Levels go from 0 to 29. The price list in writeParameters() and the training rows of
// trainModel() both have this length.
constexpr int priceLevels = 30;

/// Returns a model for which ads load up to the price level `best` and hardly ever above it. `kind` is the
/// booster that trains it; "dart" gives each tree a weight. It is saved as JSON or, with "ubj", as UBJSON.
std::string trainModel(int best, const char* kind = "gbtree", const char* form = "json") {
    // All columns but the last one are constant, so a tree can split on nothing but the price
    // level, which stands in the last column.
    constexpr size_t columns = 11;
    std::vector<float> rows, labels;
    for (int level = 0; level < priceLevels; level++) {
        std::vector<float> row(columns, 1);
        row.back() = static_cast<float>(level);
        rows.insert(rows.end(), row.begin(), row.end());
        // The label is 1 up to `best` and 0 above it. With best = 9, the rows 0 to 9 are loads
        // that succeeded, and 10 to 29 are failures.
        labels.push_back(level <= best);
    }
    DMatrixHandle matrix = nullptr;
    BoosterHandle booster = nullptr;
    // The fourth argument names the value that means "missing", here 0. So the row of level 0 has
    // no level at all for the trees and follows their default branch.
    EXPECT_EQ(XGDMatrixCreateFromMat(rows.data(), labels.size(), columns, 0, &matrix), 0);
    EXPECT_EQ(XGDMatrixSetFloatInfo(matrix, "label", labels.data(), labels.size()), 0);
    EXPECT_EQ(XGBoosterCreate(&matrix, 1, &booster), 0);
    // The objective gives a probability for each of the two classes. Without a minimum child
    // weight, a leaf may hold very few rows, so the trees can cut exactly behind `best`. The drop
    // rate matters to "dart" only. Parameters must be set before the first round of training.
    for (const auto& [name, value] :
         {std::pair("objective", "multi:softprob"), std::pair("num_class", "2"), std::pair("nthread", "1"),
          std::pair("min_child_weight", "0"), std::pair("booster", kind), std::pair("rate_drop", "0.1")})
        EXPECT_EQ(XGBoosterSetParam(booster, name, value), 0);
    // Each round adds one tree for each class, so the model ends up with 40 trees.
    for (int round = 0; round < 20; round++)
        EXPECT_EQ(XGBoosterUpdateOneIter(booster, round, matrix), 0) << XGBGetLastError();
    bst_ulong length = 0;
    const char* bytes = nullptr;
    // Doubled braces stand for single ones in fmt, so this makes {"format": "json"}.
    const std::string options = fmt::format(R"({{"format": "{}"}})", form);
    EXPECT_EQ(XGBoosterSaveModelToBuffer(booster, options.c_str(), &length, &bytes), 0);
    // The buffer belongs to the booster and is gone once that is freed, so it is copied first.
    std::string model(bytes, length);
    XGBoosterFree(booster);
    XGDMatrixFree(matrix);
    return model;
}

// Gives each test a device, a Java side, settings and an engine of its own. The engine is declared
// last and is therefore destroyed first, while the things that its tasks may use still exist.
class AdStrategyTest : public testing::Test {
protected:
    // The keys are "0", "1" and so on. In tests with the price list of writeParameters(), the key
    // of a unit is therefore also its price level.
    static std::vector<std::string> keys(int count) {
        std::vector<std::string> keys;
        for (int i = 0; i < count; i++)
            keys.push_back(std::to_string(i));
        return keys;
    }

    /// Plays a run in which the ads load as `results` says ("1" or "0"), and returns the units that were
    /// tried.
    static std::string run(PreloadStrategy& strategy, const std::string& results) {
        // The earlier data is saved before the start, and start(0) says that no ad is loaded yet.
        strategy.saveDataBeforeStart();
        strategy.start(0);
        std::string tried;
        for (const char result : results) {
            // A run may end before the results are used up, so a test can give more results than
            // there are tries.
            if (!strategy.hasCurrentAdKey())
                break;
            tried += strategy.getCurrentAdKey() + ' ';
            result == '1' ? strategy.onAdPreloadSuccess() : strategy.onAdPreloadFailed();
        }
        // "end" means that the strategy has nothing more to try, and "..." that the results ran
        // out first.
        return tried + (strategy.hasCurrentAdKey() ? "..." : "end");
    }

    /// Writes the files of the folder "dynamic_ad" that need no model.
    void writeParameters() const {
        // Gives level 0 the price 1, level 1 the price 2 and so on up to 30 for level 29. Only
        // "admob" gets prices, and only its interstitials get parameters.
        std::string prices, row;
        for (int i = 0; i < priceLevels; i++)
            prices += fmt::format(R"({}"{}": {})", i ? "," : "", i, i + 1);
        device.write("package/dynamic_ad/config_channel_idx.json", R"({"admob": {)" + prices + "}}");
        device.write("package/dynamic_ad/config_rc.json",
                     R"({"inter": {"admob": {"All": {"ecpm_unset": 0, "ecpm_avg": 1000}}}})");
        device.write("package/dynamic_ad/config_dc.json",
                     R"({"inter": {"admob": {"Max_layer": 3, "Parameters":
                         {"0": [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]}}}})");
    }

    // ASSERT_TRUE returns from this helper only, so a test goes on after a failure here.
    void finishTasks() { ASSERT_TRUE(engine.finishTasks(engine::TaskPool::Queue::Other)); }

    MemorySettings settings;
    FakeJavaSide java;
    FakeDevice device;
    SteppedEngine engine;
};

TEST_F(AdStrategyTest, StaticAndBinaryRuns) {
    // Only "Binary" looks at the prices. The first unit is the most expensive one.
    for (const std::string& key : keys(5))
        AdWorthUtils::getInstance()->setEcpmForAdKey(key, 5 - std::stof(key));
    // "Static" starts at the middle unit, index (n - 1) / 2, so 2 of 5 and 1 of 4. A success leads
    // to the next index and a failure to the one before, and a change of result ends the run: "10"
    // gives "2 3 end". "Binary" moves to a dearer unit after a success and to a cheaper one after
    // a failure.
    struct {
        const char* strategy;
        int units;
        const char* results;
        const char* tried;
    } const cases[] = {
        {"Static", 0, "1", "end"},         {"Static", 1, "1", "0 end"},    {"Static", 5, "111", "2 3 4 end"},
        {"Static", 5, "000", "2 1 0 end"}, {"Static", 5, "10", "2 3 end"}, {"Static", 5, "01", "2 1 end"},
        {"Static", 4, "111", "1 2 3 end"}, {"Binary", 0, "1", "end"},      {"Binary", 1, "0", "0 end"},
        {"Binary", 2, "1", "0 end"},       {"Binary", 5, "11", "2 1 end"}, {"Binary", 5, "00", "2 3 end"},
    };
    for (const auto& test : cases) {
        const auto strategy =
            createPreloadStrategy(test.strategy, AdShowType::interstitial, "admob", keys(test.units));
        EXPECT_EQ(run(*strategy, test.results), test.tried)
            << test.strategy << " with " << test.units << " units and the results " << test.results;
    }
    // The names are case-sensitive, and an unknown one gives a null pointer.
    EXPECT_EQ(createPreloadStrategy("static", AdShowType::interstitial, "admob", keys(1)), nullptr);
}

// The iterator goes through sets of levels from a lowest to a highest one. The further arguments
// are the size of a set, the greatest number of sets, and whether adjacent levels are avoided.
TEST_F(AdStrategyTest, SetsOfPriceLevels) {
    using Neighbours = ADSAIterator::Neighbours;
    const auto collect = [](ADSAIterator sets) {
        std::vector<std::vector<int>> all;
        while (sets.hasNext())
            all.push_back(sets.getNextVector());
        return all;
    };
    // Three of the levels 0 to 3 cannot be chosen without neighbours, so neighbours are accepted
    // and all four sets appear. With one level more, 0 2 4 is possible and is the only set.
    EXPECT_THAT(
        collect({0, 3, 3, 1000, Neighbours::avoid}),
        ElementsAre(ElementsAre(0, 1, 2), ElementsAre(0, 1, 3), ElementsAre(0, 2, 3), ElementsAre(1, 2, 3)));
    EXPECT_THAT(collect({0, 4, 3, 1000, Neighbours::avoid}), ElementsAre(ElementsAre(0, 2, 4)));
    // Asking for more levels than there are gives one set with all of them, and an empty range
    // gives one empty set instead of none.
    EXPECT_THAT(collect({5, 6, 7, 1000, Neighbours::avoid}), ElementsAre(ElementsAre(5, 6)));
    EXPECT_THAT(collect({1, 0, 7, 1000, Neighbours::avoid}), ElementsAre(IsEmpty()));
    // Seven of 12 levels can be chosen in 792 ways. Seven of 18 without neighbours are as many,
    // because the six gaps between them take up six levels and 12 remain.
    EXPECT_THAT(collect({0, 11, 7, 1000, Neighbours::allow}), SizeIs(792));
    EXPECT_THAT(collect({0, 17, 7, 1000, Neighbours::avoid}), SizeIs(792));

    // There are 346104 such sets of 30 levels, far more than the limit of 1000. So exactly 1000
    // come back, and they still have no neighbours.
    const auto random = collect({0, 29, 7, 1000, Neighbours::avoid});
    EXPECT_THAT(random, SizeIs(1000));
    for (const std::vector<int>& set : random)
        for (size_t i = 1; i < set.size(); i++)
            ASSERT_GE(set[i], set[i - 1] + 2);
}

// A price between two levels becomes a fraction: 3 lies halfway between 2 at level 1 and 4 at
// level 2, which gives 1.5. Prices outside the list get the first or the last level.
TEST_F(AdStrategyTest, PricesBecomeLevels) {
    const std::vector<float> prices{1, 2, 4, 8};
    EXPECT_EQ(AlgoReleaseCandidate::priceToLevel(prices, 0.5f), 0);
    EXPECT_EQ(AlgoReleaseCandidate::priceToLevel(prices, 3), 1.5f);
    EXPECT_EQ(AlgoReleaseCandidate::priceToLevel(prices, 4), 2);
    EXPECT_EQ(AlgoReleaseCandidate::priceToLevel(prices, 9), 3);
    // The expected values fit rounding to the nearest whole number and then down to an even one:
    // 2.55 becomes 3 and then 2, while 3.55 becomes 4 and stays.
    for (const auto& [level, rounded] :
         {std::pair(1.45f, 0), {2.45f, 2}, {2.55f, 2}, {3.45f, 2}, {3.55f, 4}, {3.7f, 4}})
        EXPECT_EQ(AlgoReleaseCandidate::roundLevel(level), rounded) << level;
}

// Equal levels are spread until they differ, and they must stay within the bounds.
TEST_F(AdStrategyTest, LevelsAreMadeToDiffer) {
    // The vector is taken by value because _genValidResult() changes it in place.
    const auto valid = [](std::vector<int> floors, int lowest, int highest) {
        AlgoReleaseCandidate::_genValidResult(floors, lowest, highest);
        return floors;
    };
    // There is room above 3, so the copies move up. Three times 9 with a limit of 10 has to move
    // down as well, to 8 9 10, and levels beyond the range are brought back into it.
    EXPECT_THAT(valid({3, 3, 3}, 0, 10), ElementsAre(3, 4, 5));
    EXPECT_THAT(valid({9, 9, 9}, 0, 10), ElementsAre(8, 9, 10));
    EXPECT_THAT(valid({5, 6}, 2, 3), ElementsAre(2, 3));
}

// Follows one strategy through its states: no usable model, four models downloaded one after the
// other, and damaged models at the end. After each change the levels of a new run tell which model
// is in use.
TEST_F(AdStrategyTest, TheModelChoosesTheLevels) {
    writeParameters();
    // This text is no model, so the strategy begins without one and has to use its fixed levels.
    device.write("package/dynamic_ad/xgb_inter_admob.txt", "A download replaces what the app brings.");
    HttpServer server;
    auto* const config = StrategyConfigUtils::getInstance();
    config->initConfigFile();
    const auto strategy =
        createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(priceLevels));
    // Begins a new run and returns the levels that were picked for it, without loading any ad.
    const auto floors = [&] {
        strategy->saveDataBeforeStart();
        strategy->start(0);
        RequestInfo info;
        strategy->makeRequestEndInfo(info);
        return info.firstList;
    };
    finishTasks();
    EXPECT_THAT(floors(), ElementsAre(4, 6, 8, 10, 15, 21, 27)) << "There is no good model yet.";
    RequestInfo info;
    strategy->makeRequestEndInfo(info);
    // The input for the model is put together even when no model can use it. Its first value is
    // the logarithm of "ecpm_avg" from config_rc.json.
    ASSERT_THAT(info.features, SizeIs(12)) << "The report has the input even so.";
    EXPECT_FLOAT_EQ(info.features[0], std::log(1000.0F)) << "What an ad is worth in this country.";

    // None of 9, 20 and 14 is among the fixed levels 4 6 8 10 15 21 27, so finding `best` proves
    // that the model was used. Consecutive models have different values, so a model that was not
    // replaced would be noticed.
    for (const auto& [best, kind, form] : {std::tuple(9, "gbtree", "json"),
                                           {20, "dart", "json"},
                                           {14, "gbtree", "ubj"},
                                           {20, "dart", "ubj"}}) {
        const std::string archive = makeZip({{"xgb_inter_admob.txt", trainModel(best, kind, form)}});
        server.answer({.body = archive});
        // A failure adds 100, so the sum is 1 only if the callback came once and with success.
        int results = 0;
        config->startDownloadRCConfigFile(server.url("/model"), TorvexTool::getInstance()->getMD5(archive),
                                          [&results](bool succeeded) { results += succeeded ? 1 : 100; });
        ASSERT_TRUE(engine.stepUntil([&results] { return results > 0; }));
        ASSERT_EQ(results, 1);
        // The strategy does not take up a downloaded file by itself here. It has to be told, and
        // then the load runs in a background task.
        strategy->reloadModel();
        finishTasks();
        EXPECT_THAT(floors(), Contains(best))
            << "It pays most to ask for the highest price that is still met.";
    }

    // With an ad for 27 in hand only levels near it and above it are of interest, and 29 is the
    // highest there is.
    strategy->start(27);
    strategy->makeRequestEndInfo(info);
    EXPECT_THAT(info.firstList, ElementsAre(26, 27, 28, 29)) << "An ad for 27 is loaded already.";

    // A model belongs to one show type and one pool. Interstitials of another pool and banners of
    // the same pool both fall back to the fixed levels.
    for (const auto& [showType, pool] :
         {std::pair(AdShowType::interstitial, "unity"), {AdShowType::banner, "admob"}}) {
        const auto other = createPreloadStrategy("Dynamic", showType, pool, keys(priceLevels));
        finishTasks();
        EXPECT_EQ(run(*other, "111"), "10 21 27 end") << pool << " has no model of this type.";
    }

    // The trees' own numbers stand in front of the indices.
    const std::regex numbers(R"([-+0-9.E]+(?=[^\[\]]*\],"split_indices"))");
    // 1E99 is valid JSON but far beyond the range of a float, which ends near 3.4E38. So the file
    // looks intact and still cannot serve as a model.
    const std::string withHugeNumbers = std::regex_replace(trainModel(9), numbers, "1E99");
    for (const std::string& model : {std::string("damaged"), withHugeNumbers}) {
        // A downloaded file lies in this folder of the device. When the new content is unusable,
        // the model loaded before is not kept either, and the fixed levels return.
        device.write("device/dynamic_ad/xgb_inter_admob.txt", model);
        strategy->reloadModel();
        finishTasks();
        EXPECT_THAT(floors(), ElementsAre(4, 6, 8, 10, 15, 21, 27));
    }
}

// For a model and for a parameter file alike, a damaged copy on the device is reported and the one
// in the package is used.
TEST_F(AdStrategyTest, ADamagedDownloadLeavesThePackagedModelInUse) {
    LogCapture log;
    writeParameters();
    device.write("package/dynamic_ad/xgb_inter_admob.txt", trainModel(9));
    device.write("device/dynamic_ad/xgb_inter_admob.txt", "{}");
    // The file ends after its first brace and cannot be parsed. The average of 1000 that is
    // checked below can therefore only come from the package.
    device.write("device/dynamic_ad/config_rc.json", "{");
    StrategyConfigUtils::getInstance()->initConfigFile();
    const auto strategy =
        createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(priceLevels));
    finishTasks();
    strategy->start(0);
    RequestInfo info;
    strategy->makeRequestEndInfo(info);
    // Level 9 is not one of the fixed levels, so it shows that the packaged model was loaded.
    EXPECT_THAT(info.firstList, Contains(9));
    EXPECT_FLOAT_EQ(info.features.at(0), std::log(1000.0F));
    EXPECT_THAT(log.take(), AllOf(HasSubstr(device.writablePath() + "dynamic_ad/xgb_inter_admob.txt"),
                                  HasSubstr(device.writablePath() + "dynamic_ad/config_rc.json")));
}

// The levels that such a pool has no units for were once dropped, and often there were no others.
TEST_F(AdStrategyTest, ADynamicRunOfASmallPoolHasTheLevelsThatThePoolHas) {
    // No model is written here, so the fixed levels are the starting point. In a pool of 30 a run
    // begins at 10, but ten units have the keys 0 to 9 only, and so it begins at 6. A success
    // still leads upwards and a failure downwards, and an empty pool ends at once.
    writeParameters();
    StrategyConfigUtils::getInstance()->initConfigFile();
    struct {
        int units;
        const char* results;
        const char* tried;
    } const cases[] = {
        {0, "1", "end"},          {1, "0", "0 end"},        {2, "111", "1 end"},   {2, "000", "1 0 end"},
        {3, "111", "1 2 end"},    {3, "000", "1 0 end"},    {5, "111", "2 4 end"}, {5, "000", "2 0 end"},
        {10, "111", "6 8 9 end"}, {10, "000", "6 4 3 end"},
    };
    for (const auto& test : cases) {
        const auto strategy =
            createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(test.units));
        finishTasks();
        EXPECT_EQ(run(*strategy, test.results), test.tried) << test.units << " units, " << test.results;
    }
}

// No parameter files are written, so there is no price list. The run then looks like one of
// "Static" with five units: it starts in the middle and goes down with each failure.
TEST_F(AdStrategyTest, WithoutPricesADynamicPoolTriesItsUnitsInOrder) {
    LogCapture log;
    const auto runOf = [](const char* pool) {
        return run(*createPreloadStrategy("Dynamic", AdShowType::interstitial, pool, keys(5)), "000");
    };
    EXPECT_EQ(runOf("admob"), "2 1 0 end");
    // take() also empties the log, so the check at the end sees only what the second pool has
    // written.
    EXPECT_THAT(log.take(), HasSubstr("\"admob\" (inter) is \"Dynamic\", but there are no prices"));
    EXPECT_EQ(runOf("torvex"), "end") << "House ads are not loaded by price.";
    EXPECT_EQ(log.take(), "");
}

// The seven levels 4 6 8 10 15 21 27 are searched by halves: 10 first, then 6 or 21, then 4 or 8
// and 15 or 27. So a run has three tries, and the fourth result in the texts below is never used.
TEST_F(AdStrategyTest, ADynamicRunMovesBetweenThreeLevelsAndRemembersHowTheyLoaded) {
    writeParameters();
    StrategyConfigUtils::getInstance()->initConfigFile();
    // A new strategy for the same pool stands for a new start of the app: the settings remain, but
    // the runs of the session are counted from the beginning.
    const auto launch = [this](const char* pool) {
        auto strategy = createPreloadStrategy("Dynamic", AdShowType::interstitial, pool, keys(priceLevels));
        finishTasks();
        return strategy;
    };
    // Returns what the model is told about the earlier runs: how many there were in this session and in all,
    // how many ads have loaded and failed, and the highest level that has loaded ever and in the last run.
    const auto memory = [](PreloadStrategy& strategy) {
        strategy.saveDataBeforeStart();
        strategy.start(0);
        RequestInfo info;
        strategy.makeRequestEndInfo(info);
        // These are the six values with the indices 3 to 8 of the input.
        return std::vector<float>(info.features.begin() + 3, info.features.begin() + 9);
    };

    const auto strategy = launch("admob");
    EXPECT_EQ(run(*strategy, "1111"), "10 21 27 end");
    EXPECT_EQ(run(*strategy, "0000"), "10 6 4 end");
    EXPECT_EQ(run(*strategy, "1000"), "10 21 15 end");
    EXPECT_EQ(run(*strategy, "0101"), "10 6 8 end");
    RequestInfo info;
    strategy->makeRequestEndInfo(info);
    // The second list has the levels that were really tried in the last run, in their order. The
    // value with it is the best level of that run, 6, and not the 27 of the first one.
    EXPECT_THAT(info.secondList, ElementsAre(10, 6, 8));
    EXPECT_EQ(info.firstValue, 6) << "The highest level that has loaded.";

    // The four runs loaded 3, 0, 1 and 1 ads, which makes 5, and failed 0, 3, 2 and 2 times, which
    // makes 7. The run that memory() starts is counted too, so there are 5 runs.
    EXPECT_THAT(memory(*strategy), ElementsAre(5, 5, 5, 7, 27, 6));
    EXPECT_THAT(memory(*strategy), ElementsAre(6, 6, 5, 7, 27, -1)) << "Nothing has loaded since.";
    // The new strategy is in its first run of the session, but the seventh in all, and it still
    // knows the last level that loaded.
    EXPECT_THAT(memory(*launch("admob")), ElementsAre(1, 7, 5, 7, 27, 6));
    EXPECT_THAT(memory(*launch("unity")), ElementsAre(1, 1, 0, 0, 0, -1)) << "Each pool has its own memory.";
}

// The country's own entry comes first, then "All" of the same pool. A pool that is not in the file
// gets the values of "admob", again by country, so "new" in DE has 200.
TEST_F(AdStrategyTest, TheModelsParametersDependOnTheCountry) {
    device.write("package/dynamic_ad/config_rc.json", R"({"inter": {
        "unity": {"All": {"ecpm_unset": 3, "ecpm_avg": 300}},
        "admob": {"All": {"ecpm_unset": 1, "ecpm_avg": 100}, "DE": {"ecpm_unset": 2, "ecpm_avg": 200}}}})");
    auto* const config = StrategyConfigUtils::getInstance();
    config->initConfigFile();
    struct {
        const char* country;
        const char* pool;
        float lowestPrice, averageEcpm;
    } const cases[] = {
        {"DE", "admob", 2, 200}, {"FR", "admob", 1, 100}, {"DE", "unity", 3, 300}, {"DE", "new", 2, 200}};
    for (const auto& test : cases) {
        // The country is set before the parameters are read, because they are looked up for the
        // current one.
        AdWorthUtils::getInstance()->_onCountryReallyChanged(test.country);
        const auto parameters = config->getAlgoRCParas(test.pool, AdShowType::interstitial);
        EXPECT_EQ(parameters.lowestPrice, test.lowestPrice) << test.country << ' ' << test.pool;
        EXPECT_EQ(parameters.averageEcpm, test.averageEcpm) << test.country << ' ' << test.pool;
    }
}

// Entries that are no numbers are dropped and the rest are sorted, so "admob" has the levels 0.2,
// 1 and 3.5.
TEST_F(AdStrategyTest, OnlyNumbersArePricesAndNotTooManyOfThem) {
    // Together with "0" this makes 201 prices, which is more than a pool may have. The list of
    // "unity" is therefore refused, and getPriceVector() gives the prices of "admob" for it.
    std::string tooMany = R"("0": 1)";
    for (int i = 1; i <= 200; i++)
        tooMany += fmt::format(R"(, "{}": 1)", i);
    device.write("package/dynamic_ad/config_channel_idx.json",
                 R"({"admob": {"a": 3.5, "b": 0.2, "c": "none", "d": 1}, "unity": {)" + tooMany + "}}");
    StrategyConfigUtils::getInstance()->initConfigFile();
    EXPECT_THAT(StrategyConfigUtils::getInstance()->getPriceVector("unity"), ElementsAre(0.2F, 1, 3.5F));
    // A level below 0 or behind the last price costs 0, and so does each level of a pool whose own
    // list was refused, as "unity" shows.
    const struct {
        const char* pool;
        int level;
        float price;
    } cases[] = {{"admob", 2, 3.5F}, {"admob", -1, 0}, {"admob", 3, 0}, {"unity", 0, 0}};
    for (const auto& [pool, level, price] : cases)
        EXPECT_EQ(StrategyConfigUtils::getInstance()->getPrice(pool, level), price) << pool << ' ' << level;
}

// The prices 1 to 10 in config_dc.json belong to the levels 0 to 9, but a pool of five units has
// only 0 to 4, and these are what remains.
TEST_F(AdStrategyTest, WithoutAModelThePricesOfOthersChooseTheLevels) {
    writeParameters();
    AdConfig::_dyPricingAlgorithm = 1;
    StrategyConfigUtils::getInstance()->initConfigFile();
    const auto strategy = createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(5));
    strategy->saveDataBeforeStart();
    strategy->start(0);
    RequestInfo info;
    strategy->makeRequestEndInfo(info);
    EXPECT_THAT(info.firstList, ElementsAre(0, 1, 2, 3, 4))
        << "Up to five levels above the best so far have a unit.";
}

// The list of prices is chosen by the highest level that has loaded so far. All ten entries of a
// list are equal, so the result is the same whichever of them is taken.
TEST_F(AdStrategyTest, ThePricesOfOthersDependOnTheHighestLevelSoFar) {
    writeParameters();
    device.write("package/dynamic_ad/config_dc.json", R"({"inter": {"admob": {"Max_layer": 1, "Parameters": {
        "0": [2, 2, 2, 2, 2, 2, 2, 2, 2, 2], "1": [5, 5, 5, 5, 5, 5, 5, 5, 5, 5]}}}})");
    AdConfig::_dyPricingAlgorithm = AdConfig::dataCollectionPricing;
    StrategyConfigUtils::getInstance()->initConfigFile();
    // The first level costs 1.
    for (const auto& [highest, tried] : {std::pair(0, "1 end"), {1, "4 end"}}) {
        // The stored level has to be in the settings before the strategy is created. The number at
        // the end of the name belongs to interstitials here.
        settings.values["ps_max_preload_success_idx_admob_1"] = highest;
        const auto strategy =
            createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(priceLevels));
        EXPECT_EQ(run(*strategy, "1"), tried) << highest;
    }
}

// Such a pool once loaded nothing, and no line told why.
TEST_F(AdStrategyTest, WithoutTheNumberOfLevelsTheUsualOnesAreTried) {
    writeParameters();
    // "Max_layer" is missing, so the prices beside it cannot be used, and the pool gets the fixed
    // levels together with a warning.
    device.write("package/dynamic_ad/config_dc.json",
                 R"({"inter": {"admob": {"Parameters": {"0": [1, 2]}}}})");
    AdConfig::_dyPricingAlgorithm = AdConfig::dataCollectionPricing;
    StrategyConfigUtils::getInstance()->initConfigFile();
    // The capture begins after the files were read, so the warning must come from the creation of
    // the strategy.
    LogCapture log;
    const auto strategy =
        createPreloadStrategy("Dynamic", AdShowType::interstitial, "admob", keys(priceLevels));
    EXPECT_THAT(log.take(), HasSubstr("\"config_dc.json\" has no parameters for the ad pool \"admob\""));
    EXPECT_EQ(run(*strategy, "1111"), "10 21 27 end");
}

// Goes through the ways in which a download can fail: no URL, a wrong checksum, and an archive
// that cannot be unpacked. It also counts the requests to show when a file is fetched again.
TEST_F(AdStrategyTest, ADownloadThatIsNotWhatItShouldBeIsDropped) {
    device.write("device/dynamic_ad/rc_config_1700000000.zip.tmp", "The app was ended during this download.");
    LogCapture log;
    HttpServer server;
    server.answer({.body = "not the archive"});
    auto* const config = StrategyConfigUtils::getInstance();
    int failures = 0;
    // Runs one download that has to fail. A success would add 100, so the awaited count could
    // never be reached and the wait would end in an error.
    const auto download = [&](const std::string& md5, const std::string& path = "/model") {
        const int before = failures;
        config->startDownloadRCConfigFile(server.url(path), md5,
                                          [&failures](bool succeeded) { failures += succeeded ? 100 : 1; });
        ASSERT_TRUE(engine.stepUntil([&] { return failures == before + 1; }));
    };
    // Without a URL the callback comes during the call itself, so the count can be checked without
    // a step of the engine.
    config->startDownloadRCConfigFile("", "", [&failures](bool) { failures++; });
    EXPECT_EQ(failures, 1);
    download(std::string(32, '0'));
    EXPECT_THAT(log.take(), HasSubstr("The checksum of " + server.url("/model") + " is wrong"));
    // The folder is empty, so both the refused archive and the partial file of the earlier session
    // are gone.
    EXPECT_THAT(TorvexTool::getInstance()->getFilePathVector(device.writablePath() + "dynamic_ad"),
                IsEmpty());
    // The same URL with the same checksum fails without a request. Another URL is tried at once,
    // and after an hour the first one is allowed again.
    download(std::string(32, '0'));
    EXPECT_THAT(server.requests(), SizeIs(1)) << "It would be the same again.";
    download(std::string(32, '0'), "/model?version=2");
    EXPECT_THAT(server.requests(), SizeIs(2));
    engine.clock().advance(std::chrono::hours(1));
    download(std::string(32, '0'));
    EXPECT_THAT(server.requests(), SizeIs(3)) << "The maker may have corrected it.";

    // This checksum is right, so the body is accepted and stored, but it is no archive. The first
    // round makes the fourth request, even though the URL has just failed with the other checksum.
    // The second round finds the stored file and fails without a request.
    for (int start = 0; start < 2; start++)
        download(TorvexTool::getInstance()->getMD5("not the archive"));
    EXPECT_THAT(server.requests(), SizeIs(4)) << "It is there, but cannot be unpacked.";
}

// A new session needs a pause of at least 1800 seconds, and the time counts only from a pause to
// the first return after it.
TEST_F(AdStrategyTest, ASessionEndsAfterHalfAnHour) {
    using namespace std::chrono_literals;
    // The instance is fetched before the number is read, so that creating it cannot change the
    // number in the middle of the test.
    StrategyConfigUtils::getInstance();
    const int session = StrategyConfigUtils::_sessionNum;
    StrategyConfigUtils::onResume();
    StrategyConfigUtils::onPause();
    // One second short of the limit. The second after it would complete the half hour, but the
    // return in between has already ended the pause.
    engine.clock().advance(1799s);
    StrategyConfigUtils::onResume();
    engine.clock().advance(1s);
    StrategyConfigUtils::onResume();
    EXPECT_EQ(StrategyConfigUtils::_sessionNum, session)
        << "It was a short break, and the other returns had no start.";
    StrategyConfigUtils::onPause();
    engine.clock().advance(1800s);
    StrategyConfigUtils::onResume();
    EXPECT_EQ(StrategyConfigUtils::_sessionNum, session + 1);
    // The number is stored as well, so that the count can go on after a restart.
    EXPECT_EQ(std::get<int>(settings.values["ad_strategy_v5_session_num"]), session + 1);
}

}  // namespace
