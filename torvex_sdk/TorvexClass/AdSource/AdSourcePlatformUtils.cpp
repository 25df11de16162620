#include "torvex_sdk/TorvexClass/AdSource/AdSourcePlatformUtils.h"

#include "engine/java/JavaCall.h"

namespace adsource {

void AdSourcePlatformUtils::call(const char* method) {
    engine::java::callVoid("com/facebook/appevents/b/AdSourceUtils", method);
}

}  // namespace adsource
