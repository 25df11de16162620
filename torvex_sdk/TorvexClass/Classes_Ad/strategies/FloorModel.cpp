#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorModel.h"

#include <xgboost/c_api.h>

#include <tuple>

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/CheckedModel.h"

namespace ad {
namespace {

/// Returns the reason for the last failure, without the call stack that follows it.
std::string lastError() {
    const std::string text = XGBGetLastError();
    return text.substr(0, text.find('\n'));
}

}  // namespace

std::unique_ptr<FloorModel> FloorModel::read(const std::string& saved, std::string* error) {
    const std::string checked = checkedModel(saved, std::tuple_size_v<Features>, error);
    if (checked.empty())
        return nullptr;
    BoosterHandle booster = nullptr;
    std::unique_ptr<FloorModel> model;
    if (XGBoosterCreate(nullptr, 0, &booster) == 0)
        model.reset(new FloorModel(booster));
    // The rows are too few to be worth more threads.
    if (model && XGBoosterSetParam(booster, "nthread", "1") == 0 &&
        XGBoosterLoadModelFromBuffer(booster, checked.data(), checked.size()) == 0)
        return model;
    *error = lastError();
    return nullptr;
}

FloorModel::~FloorModel() {
    XGBoosterFree(booster_);
}

bool FloorModel::predict(const std::vector<Features>& rows, std::vector<double>* likelihoods,
                         std::string* error) const {
    constexpr float missing = 0;
    constexpr const char* options =
        R"({"type": 0,"training": false,"iteration_begin": 0,"iteration_end": 0,"strict_shape": false})";
    DMatrixHandle handle = nullptr;
    if (XGDMatrixCreateFromMat(rows.front().data(), rows.size(), std::tuple_size_v<Features>, missing,
                               &handle) != 0) {
        *error = lastError();
        return false;
    }
    const std::unique_ptr<void, int (*)(DMatrixHandle)> matrix(handle, XGDMatrixFree);
    const bst_ulong* shape = nullptr;
    bst_ulong dimensions = 0;
    const float* values = nullptr;
    if (XGBoosterPredictFromDMatrix(booster_, handle, options, &shape, &dimensions, &values) != 0) {
        *error = lastError();
        return false;
    }
    // The first two values of a row are the likelihoods that the ad fails and that it loads.
    const bst_ulong perRow = shape[1];
    likelihoods->clear();
    for (size_t row = 0; row < rows.size(); row++)
        likelihoods->push_back(values[row * perRow + 1]);
    return true;
}

}  // namespace ad
