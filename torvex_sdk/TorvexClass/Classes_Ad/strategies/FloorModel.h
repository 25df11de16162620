#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

namespace ad {

/// A gradient-boosted tree model that predicts how likely an ad loads. Any thread may use it, but only one at
/// a time.
class FloorModel {
public:
    using Features = std::array<float, 11>;

    /// Reads a model that XGBoost's tools have saved as UBJSON or JSON. Returns null and stores the reason in
    /// `error` if it is damaged or of another kind.
    static std::unique_ptr<FloorModel> read(const std::string& saved, std::string* error);
    ~FloorModel();

    /// Predicts the likelihood for each row. Returns false and stores the reason in `error` if that fails.
    bool predict(const std::vector<Features>& rows, std::vector<double>* likelihoods,
                 std::string* error) const;

private:
    explicit FloorModel(void* booster) : booster_(booster) {}

    void* const booster_;
};

}  // namespace ad
