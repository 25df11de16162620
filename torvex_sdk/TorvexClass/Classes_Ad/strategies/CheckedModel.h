#pragma once

#include <string>

namespace ad {

/// XGBoost trusts every number in the models that it loads: a damaged one can crash it, or keep it busy for
/// ever. So this reads a model that its tools have saved as UBJSON or JSON, and writes it anew with only what
/// a prediction needs, all of which was checked.
///
/// Returns "" and stores the reason in `error` if the model is damaged, was trained with another number of
/// features than `featureCount`, or does not predict the likelihood of each of some classes.
std::string checkedModel(const std::string& saved, int featureCount, std::string* error);

}  // namespace ad
