#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorModel.h"

#include <gtest/gtest.h>

#include <cmath>
#include <string>

namespace ad {
namespace {

/// What XGBoost's tools write, as far as it counts: a tree for ads that fail, and one for those that load.
/// The second tree looks at the price level, and prefers those below 8.
constexpr const char* modelText = R"({"learner": {
    "learner_model_param": {"base_score": "5E-1", "num_feature": "11"},
    "objective": {"name": "multi:softprob"},
    "gradient_booster": {"name": "gbtree", "model": {"tree_info": [0, 1], "trees": [
        {"left_children": [-1], "right_children": [-1], "split_indices": [0],
         "split_conditions": [0], "default_left": [0]},
        {"left_children": [1, -1, -1], "right_children": [2, -1, -1], "split_indices": [10, 0, 0],
         "split_conditions": [8, 2, -1.5], "default_left": [1, 0, 0]}]}}}})";

/// Returns the likelihood that an ad loads which belongs to this sum of the trees.
double likelihoodOf(double sum) {
    return 1 / (1 + std::exp(-sum));
}

class FloorModelTest : public testing::Test {
protected:
    /// Reads the model with the last occurrence of `text` replaced by `other`.
    std::unique_ptr<FloorModel> readWith(const std::string& text, const std::string& other) {
        std::string model = modelText;
        model.replace(model.rfind(text), text.size(), other);
        return FloorModel::read(model, &error);
    }

    double predict(const FloorModel& model, float priceLevel) {
        FloorModel::Features features{};
        features.back() = priceLevel;
        std::vector<double> likelihoods;
        EXPECT_TRUE(model.predict({FloorModel::Features{}, features}, &likelihoods, &error)) << error;
        return likelihoods.at(1);
    }

    std::string error;
};

TEST_F(FloorModelTest, PredictsWhateverVersionHasWrittenTheModel) {
    struct {
        const char* text;
        const char* other;
        double below, above, missing;  ///< what the trees add up to
        const char* version;
    } const cases[] = {
        {"", "", 2, -1.5, 2, "as it stands"},
        {"[1, 0, 0]}]", "[0, 0, 0]}]", 2, -1.5, -1.5, "no price level counts as a high one"},
        {"[1, 0, 0]}]", "[true, false, false]}]", 2, -1.5, 2, "old, with truth values"},
        {"5E-1", "[5E-1,1E-1]", 1.6, -1.9, 1.6, "new, with a start for each class"},
        {R"("gbtree", )", R"("gbtree", "weight_drop": [1, 0.5], )", 1, -0.75, 1, "new, trained with dropout"},
    };
    for (const auto& test : cases) {
        const auto model = readWith(test.text, test.other);
        ASSERT_TRUE(model) << test.version << ": " << error;
        EXPECT_NEAR(predict(*model, 7), likelihoodOf(test.below), 1e-6) << test.version;
        EXPECT_NEAR(predict(*model, 8), likelihoodOf(test.above), 1e-6) << test.version;
        EXPECT_NEAR(predict(*model, 0), likelihoodOf(test.missing), 1e-6) << test.version;
    }
}

// Training cuts off branches that are not worth it, and leaves their nodes in the file.
TEST_F(FloorModelTest, NodesThatWereCutOffDoNotCount) {
    const auto model = readWith(R"([1, -1, -1], "right_children": [2, -1, -1], "split_indices": [10, 0, 0],
         "split_conditions": [8, 2, -1.5], "default_left": [1, 0, 0])",
                                R"([3, -1, -1, -1, -1], "right_children": [4, -1, -1, -1, -1],
         "split_indices": [10, 2147483647, 2147483647, 0, 0],
         "split_conditions": [8, 70, 70, 2, -1.5], "default_left": [1, 1, 1, 0, 0])");
    ASSERT_TRUE(model) << error;
    EXPECT_NEAR(predict(*model, 7), likelihoodOf(2), 1e-6);
    EXPECT_NEAR(predict(*model, 8), likelihoodOf(-1.5), 1e-6);
}

// XGBoost itself would crash with most of these, or never return.
TEST_F(FloorModelTest, ADamagedModelIsRefused) {
    struct {
        const char* text;
        const char* other;
        const char* damage;
    } const cases[] = {
        {"[1, -1, -1]", "[0, -1, -1]", "a node is its own child"},
        {"[2, -1, -1]", "[3, -1, -1]", "a child is outside the tree"},
        {"[2, -1, -1]", "[-1, -1, -1]", "only one child"},
        {"[2, -1, -1]", "[2, -1]", "a node without a right child"},
        {"[10, 0, 0]", "[11, 0, 0]", "a feature that we do not have"},
        {"[10, 0, 0]", "[-1, 0, 0]", "a feature that nobody has"},
        {"[10, 0, 0]", R"([10, 0, 0], "split_type": [1, 0, 0])", "a choice by categories"},
        {"[0, 1]", "[0, 2000000000]", "a class that has no room"},
        {"[0, 1]", "[0, 0]", "only one class"},
        {"\"trees\"", "\"none\"", "no trees"},
        {"multi:softprob", "binary:logistic", "only one output"},
        {"gbtree", "gblinear", "another kind of model"},
        {R"("gbtree", )", R"("gbtree", "weight_drop": [1], )", "a tree without its weight"},
        {"}}}}", "}}}", "an unfinished text"},
    };
    for (const auto& test : cases) {
        error.clear();
        EXPECT_EQ(readWith(test.text, test.other), nullptr) << test.damage;
        EXPECT_NE(error, "") << test.damage;
    }
}

// A few bytes can stand for more values than the memory has room for, and each level takes some of the stack.
TEST_F(FloorModelTest, AHugeOrDeepFileIsNotParsedToItsEnd) {
    constexpr int levels = 1'000'000;
    const std::string manyNulls = std::string("{i\1a[$Z#l\0\x98\x96\x80", 13) + '}';  // ten million
    const std::string deep = "{i\1a" + std::string(levels, '[') + std::string(levels, ']') + '}';
    for (const std::string& file : {manyNulls, deep}) {
        EXPECT_EQ(FloorModel::read(file, &error), nullptr);
        EXPECT_EQ(error, "the model is too large or nested too deeply");
    }
}

// One for fewer inputs was once used with the first of ours, which mean something else.
TEST_F(FloorModelTest, AModelForOtherInputsIsRefused) {
    for (const std::string inputs : {"7", "13"}) {
        EXPECT_EQ(readWith("\"11\"", '"' + inputs + '"'), nullptr);
        EXPECT_EQ(error, "the model is for " + inputs + " inputs instead of 11");
    }
}

}  // namespace
}  // namespace ad
