#include "torvex_sdk/TorvexClass/Classes_Ad/events/AWESendPlatform.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad::event {

AWESendPlatform::AWESendPlatform(const Json& /*config*/) {}

void AWESendPlatform::sendMsgToPlatform() const {}

}  // namespace ad::event
