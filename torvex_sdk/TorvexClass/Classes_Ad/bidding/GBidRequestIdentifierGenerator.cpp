/*
 * Builds bid identifiers and keeps the newest one of each known show type in a map, from which it
 * can be taken once.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/GBidRequestIdentifierGenerator.h"

#include <map>
#include <utility>

#include "engine/schedule/Clock.h"
#include "torvex_sdk/TorvexClass/config/TorvexFile.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

namespace ad {
namespace {

constexpr int randomLetters = 4;

std::map<AdShowType, std::string>& keptIdentifiers() {
    // The map is never deleted, so it stays usable even while static objects are destroyed at
    // exit.
    static auto& identifiers = *new std::map<AdShowType, std::string>();
    return identifiers;
}

}  // namespace

std::string GBidRequestIdentifierGenerator::generateIdentifier(AdShowType showType) {
    std::string identifier = TorvexFile::getInstance()->getRandomUUID() +
                             std::to_string(engine::wallMilliseconds()) + getAdshowTypeString(showType) +
                             TorvexTool::getInstance()->randomString(randomLetters);
    if (showType != AdShowType::unknown)
        keptIdentifiers()[showType] = identifier;
    return identifier;
}

std::string GBidRequestIdentifierGenerator::getPoolIDentifier(AdShowType showType) {
    // For a show type without an entry, operator[] adds an empty one, which is how "" comes back.
    return std::exchange(keptIdentifiers()[showType], {});
}

}  // namespace ad
