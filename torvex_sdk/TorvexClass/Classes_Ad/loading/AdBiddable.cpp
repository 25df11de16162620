/*
 * Gives bidders and pool units a common face. With a bidder, questions about state and price go to
 * it, and otherwise to the unit or to the table of ad values; the floor price depends on the unit
 * in both cases.
 */
#include "torvex_sdk/TorvexClass/Classes_Ad/loading/AdBiddable.h"

#include "torvex_sdk/TorvexClass/Classes_Ad/rules/AdRule.h"
#include "torvex_sdk/TorvexClass/Classes_Ad/worth/AdWorthUtils.h"

namespace ad {

bool AdBiddable::isCanAuction() const {
    return bidder_ ? bidder_->getState() == AdBidderState::priceReady : unit_->isReady();
}

bool AdBiddable::isCanShow() const {
    return bidder_ ? bidder_->isCanShow() : unit_->isReady();
}

float AdBiddable::getEcpm() const {
    // The test for null serves the entry that stands for no ad, whose prices must be 0.
    return unit_ ? AdWorthUtils::getInstance()->getEcpmForAdKey(unit_->getAdKey()) : 0;
}

float AdBiddable::getAuctionPrice() const {
    return bidder_ ? bidder_->getConvertedPrice() : getEcpm();
}

float AdBiddable::getRealPrice() const {
    return bidder_ ? bidder_->getPrice() : getEcpm();
}

float AdBiddable::getStatisticPrice() const {
    return bidder_ ? bidder_->getStatisticPrice() : getEcpm();
}

float AdBiddable::getLastPrice() const {
    return bidder_ ? bidder_->getRawPrice() : getEcpm();
}

float AdBiddable::getBoundPrice() const {
    return AdRule::getInstance()->getBoundPrice(unit_->getAdShowType(), unit_->getAdType(),
                                                unit_->getAdKey());
}

}  // namespace ad
