#include "torvex_sdk/TorvexClass/TorvexAd/TorvexAd.h"

TorvexAd::TorvexAd(const std::string& placementId) : placementId_(placementId) {}

void TorvexAd::requestAdArray(const std::string& deviceId) {
    deviceId_ = deviceId;
}

void TorvexAd::startDownloadTask() {}

int TorvexAd::getAdMaxNum() const {
    return static_cast<int>(adDataArray_.size());
}

std::optional<AdResData> TorvexAd::getAdResData(int) {
    return std::nullopt;
}

bool TorvexAd::hasAdResData() const {
    return false;
}

IconCcbiPathData TorvexAd::getIconCcbiPath(int) {
    return {};
}

void TorvexAd::updateIconCcbiPathArray() {}

void TorvexAd::showAd(int) {}

void TorvexAd::clickAd(int) {}

std::string TorvexAd::getAdPlacementIdByMapIndex(int) const {
    return "0";
}

std::string TorvexAd::getAdPlacementIdSavedAll() const {
    return "0";
}

std::string TorvexAd::getRequestAdUrl(const std::string&, const std::string&, const std::string&) {
    return {};
}

std::string TorvexAd::getShowAdUrl(const std::string&, const std::string&, const std::string&) {
    return {};
}

std::string TorvexAd::getClickAdUrl(const std::string&, const std::string&, const std::string&) {
    return {};
}

std::string TorvexAd::getClickAdUrl_s2s(const std::string&, const std::string&, const std::string&,
                                        const std::string&) {
    return {};
}
