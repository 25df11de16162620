// The input is a model for floor prices. Whatever of it is accepted must be able to predict.

#include <cstdint>
#include <cstdlib>

#include "torvex_sdk/TorvexClass/Classes_Ad/strategies/FloorModel.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string error;
    const auto model = ad::FloorModel::read({reinterpret_cast<const char*>(data), size}, &error);
    if (!model)
        return 0;
    // A feature that is 0 counts as missing.
    std::vector<ad::FloorModel::Features> rows(3);
    rows[1].fill(1);
    rows[2].fill(-1000);
    std::vector<double> likelihoods;
    if (!model->predict(rows, &likelihoods, &error) || likelihoods.size() != rows.size())
        std::abort();
    return 0;
}
