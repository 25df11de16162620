#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/CheckedModel.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

// A model of 800 rounds with trees of the usual depth has up to 3 million values, which are 12 MB of JSON.
// They lie no deeper than the eighth level.
constexpr size_t largestFile = 30'000'000;
constexpr size_t mostValues = 5'000'000;
constexpr size_t mostLevels = 20;

// What the file has in place of a node.
constexpr int noChild = -1;
constexpr int noParent = 2147483647;

/// A decision tree with one element for each node in all arrays. The root comes first, and each node before
/// its children.
struct Tree {
    std::vector<int> leftChildren, rightChildren;  ///< noChild for a leaf
    std::vector<int> parents;
    std::vector<int> features;       ///< what a node compares
    std::vector<double> conditions;  ///< what it is compared with, or the value of a leaf
    std::vector<int> defaultLeft;    ///< whether a missing feature leads to the left

    void add(int parent, double condition) {
        leftChildren.push_back(noChild);
        rightChildren.push_back(noChild);
        parents.push_back(parent);
        features.push_back(0);
        conditions.push_back(condition);
        defaultLeft.push_back(0);
    }
};

/// Takes the values of a file while the library parses it, and stops it at the limits above. A few bytes of
/// UBJSON can stand for billions of values, and a deep file would overflow the parser's stack.
class ModelReader final : public nlohmann::json_sax<Json> {
public:
    Json takeModel() { return std::move(file_.front()); }
    /// Returns whether it has stopped at a limit.
    bool isTooLarge() const { return count_ > mostValues || levels_.size() > mostLevels; }

    bool null() override { return add(nullptr); }
    bool boolean(bool value) override { return add(value); }
    bool number_integer(int64_t value) override { return add(value); }
    bool number_unsigned(uint64_t value) override { return add(value); }
    bool number_float(double value, const std::string& /*text*/) override { return add(value); }
    bool string(std::string& value) override { return add(std::move(value)); }
    bool binary(Json::binary_t& /*value*/) override { return false; }
    bool start_object(size_t /*count*/) override { return open(Json::object()); }
    bool key(std::string& name) override {
        name_ = std::move(name);
        return true;
    }
    bool end_object() override { return close(); }
    bool start_array(size_t /*count*/) override { return open(Json::array()); }
    bool end_array() override { return close(); }
    bool parse_error(size_t /*position*/, const std::string& /*token*/, const Json::exception&) override {
        return false;
    }

private:
    /// Returns the value where it stands now, or null if it is one too many.
    Json* add(Json value) {
        Json& parent = *levels_.back();
        // A model consists of lists of numbers. Anything else takes as much memory as ten numbers.
        count_ += parent.is_array() && !value.is_structured() ? 1 : 10;
        Json& added = parent.is_array() ? parent.emplace_back() : parent[name_];
        added = std::move(value);
        return count_ <= mostValues ? &added : nullptr;
    }
    bool open(Json container) {
        levels_.push_back(add(std::move(container)));
        return levels_.back() && levels_.size() <= mostLevels;
    }
    bool close() {
        levels_.pop_back();
        return true;
    }

    Json file_ = Json::array();          ///< has the model as its only element
    std::vector<Json*> levels_{&file_};  ///< what the next value belongs to, and whatever that belongs to
    std::string name_;                   ///< of the next value, if that is a member of an object
    size_t count_ = 0;
};

/// Returns null if the file has neither form or is too large, which `isTooLarge` tells.
Json parseModel(const std::string& file, bool* isTooLarge) {
    *isTooLarge = file.size() > largestFile;
    for (const auto form : {Json::input_format_t::json, Json::input_format_t::ubjson}) {
        ModelReader reader;
        if (!*isTooLarge && Json::sax_parse(file, &reader, form))
            return reader.takeModel();
        *isTooLarge = *isTooLarge || reader.isTooLarge();
    }
    return {};
}

/// Follows the tree from its root, and leaves out the nodes that were cut off when the model was trained. The
/// values of the leaves are multiplied by `weight`. Returns false if the tree is damaged.
bool readTree(const Json& file, int featureCount, double weight, Tree* tree) {
    const Json::array_t& left = jsonArray(file, "left_children");
    const Json::array_t& right = jsonArray(file, "right_children");
    const Json::array_t& features = jsonArray(file, "split_indices");
    const Json::array_t& conditions = jsonArray(file, "split_conditions");
    const Json::array_t& defaultLeft = jsonArray(file, "default_left");
    const Json& splitTypes = jsonAt(file, "split_type");
    const size_t count = left.size();
    if (count == 0 || right.size() != count || features.size() != count || conditions.size() != count ||
        defaultLeft.size() != count)
        return false;

    std::vector<size_t> origins{0};  // where each node of the new tree stands in the file
    tree->add(noParent, jsonDouble(conditions[0]));
    for (size_t node = 0; node < origins.size(); node++) {
        const size_t origin = origins[node];
        if (jsonInt(left[origin]) == noChild) {
            tree->conditions[node] *= weight;
            continue;
        }
        const int feature = jsonInt(features[origin]);
        const bool isByCategory = jsonInt(splitTypes, origin) != 0;
        // If a node is its own descendant, the new tree would never end.
        if (feature < 0 || feature >= featureCount || isByCategory || origins.size() + 2 > count)
            return false;
        tree->features[node] = feature;
        tree->defaultLeft[node] = defaultLeft[origin] == true || jsonInt(defaultLeft[origin]) != 0;
        tree->leftChildren[node] = static_cast<int>(origins.size());
        tree->rightChildren[node] = static_cast<int>(origins.size()) + 1;
        for (const int child : {jsonInt(left[origin]), jsonInt(right[origin])}) {
            if (child < 0 || child >= static_cast<int>(count))
                return false;
            origins.push_back(child);
            tree->add(static_cast<int>(node), jsonDouble(conditions[child]));
        }
    }
    return std::all_of(tree->conditions.begin(), tree->conditions.end(),
                       [](double condition) { return std::isfinite(condition); });
}

Json written(const Tree& tree, size_t id, int featureCount) {
    const size_t count = tree.parents.size();
    const std::vector<double> unused(count);
    return {{"id", id},
            {"left_children", tree.leftChildren},
            {"right_children", tree.rightChildren},
            {"parents", tree.parents},
            {"split_indices", tree.features},
            {"split_conditions", tree.conditions},
            {"default_left", tree.defaultLeft},
            {"base_weights", unused},
            {"loss_changes", unused},
            {"sum_hessian", unused},
            {"tree_param",
             {{"num_nodes", std::to_string(count)}, {"num_feature", std::to_string(featureCount)}}}};
}

}  // namespace

std::string checkedModel(const std::string& saved, int featureCount, std::string* error) {
    bool isTooLarge = false;
    const Json file = parseModel(saved, &isTooLarge);
    const Json& learner = jsonAt(file, "learner");
    const Json& trained = jsonAt(learner, "gradient_booster");
    // Training with dropout gives each tree a weight. Older tools then put the trees one level deeper.
    const Json& weights = jsonAt(trained, "weight_drop");
    const Json& booster = jsonString(trained, "name") == "dart" ? jsonAt(trained, "gbtree") : trained;
    constexpr const char* objective = "multi:softprob";
    if (jsonString(booster, "name") != "gbtree" ||
        jsonString(jsonAt(learner, "objective"), "name") != objective) {
        *error = file.is_object() ? "the model is of another kind"
                 : isTooLarge     ? "the model is too large or nested too deeply"
                                  : "the model is neither JSON nor UBJSON";
        return {};
    }
    const Json& parameters = jsonAt(learner, "learner_model_param");
    const std::string inputs = jsonString(parameters, "num_feature");
    if (inputs != std::to_string(featureCount)) {
        *error = fmt::format("the model is for {} inputs instead of {}", inputs, featureCount);
        return {};
    }

    Json trees = Json::array();
    std::vector<int> classes;  // to whose likelihood each tree adds
    const auto add = [&](const Tree& tree, int itsClass) {
        trees.push_back(written(tree, trees.size(), featureCount));
        classes.push_back(itsClass);
    };
    const Json& model = jsonAt(booster, "model");
    const Json::array_t& files = jsonArray(model, "trees");
    for (size_t i = 0; i < files.size(); i++) {
        const int itsClass = jsonInt(jsonAt(model, "tree_info"), i);
        const double weight = weights.is_null() ? 1 : jsonDouble(weights, i);
        Tree tree;
        // There cannot be more classes than trees. A weight that is missing reads as 0.
        if (itsClass < 0 || itsClass >= static_cast<int>(files.size()) || weight <= 0 ||
            !readTree(files[i], featureCount, weight, &tree)) {
            *error = "a tree of the model is damaged";
            return {};
        }
        add(tree, itsClass);
    }
    const int classCount = classes.empty() ? 0 : *std::max_element(classes.begin(), classes.end()) + 1;
    if (classCount < 2) {
        *error = "the model has no trees for two classes";
        return {};
    }

    // Newer tools let each class start from a value of its own: "[1E-1,-1E-1]". XGBoost's older versions
    // don't know that, but a tree that is a single leaf does the same.
    Json starts;
    parseJsonText(jsonString(parameters, "base_score"), &starts);
    for (int i = 0; i < classCount && starts.is_array(); i++) {
        Tree leaf;
        leaf.add(noParent, jsonDouble(starts, i));
        add(leaf, i);
    }

    const std::string count = std::to_string(classCount);
    const Json treeCounts{{"num_trees", std::to_string(trees.size())}, {"num_parallel_tree", "1"}};
    // compactJsonText() would write whole numbers without a point, which XGBoost does not take for a leaf.
    return Json{
        {"version", {1, 7, 0}},
        {"learner",
         {{"attributes", Json::object()},
          {"learner_model_param",
           {{"base_score", "0"}, {"num_class", count}, {"num_feature", std::to_string(featureCount)}}},
          {"objective", {{"name", objective}, {"softmax_multiclass_param", {{"num_class", count}}}}},
          {"gradient_booster",
           {{"name", "gbtree"},
            {"model",
             {{"gbtree_model_param", treeCounts}, {"tree_info", classes}, {"trees", std::move(trees)}}}}}}}}
        .dump();
}

}  // namespace ad
