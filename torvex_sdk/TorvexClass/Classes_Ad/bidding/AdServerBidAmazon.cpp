/*
 * Describes an Amazon unit for the bid request by its key, its slot size as text and its token,
 * which goes out as the encoded price points; the base class does the rest.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/bidding/AdServerBidAmazon.h"

#include "torvex_sdk/TorvexClass/tools/Json.h"

namespace ad {
namespace {

const char* slotSizeOf(AdShowType showType) {
    switch (showType) {
        case AdShowType::banner:
            return "320x50";
        case AdShowType::interstitial:
            return "Interstitial";
        default:
            return "Unknown";
    }
}

}  // namespace

Json AdServerBidAmazon::_packagingPoint(const Token& token, bool /*repeated*/) const {
    return {{"placement_id", getAdAdapter()->getAdKey()},
            {"slot_size", slotSizeOf(getAdAdapter()->getAdShowType())},
            {"encoded_price_points", token.text}};
}

}  // namespace ad
