#include "torvex_sdk/TorvexClass/net/TorvexNet.h"

struct TorvexNet::State {};

TorvexNet* TorvexNet::getInstance() {
    static auto* const instance = new TorvexNet();
    return instance;
}

TorvexNet::TorvexNet() : state_(std::make_unique<State>()) {}
TorvexNet::~TorvexNet() = default;

void TorvexNet::sendHttp(NET_ACT, const std::string&, const ReplyCallback&, int, int) {}
void TorvexNet::post(NET_ACT, const std::string&, const ReplyCallback&, int, int) {}
void TorvexNet::sendHttpDyTime(NET_ACT, const std::string&, const ReplyCallback&, int, int) {}
void TorvexNet::postDelayTime(NET_ACT, const std::string&, const ReplyCallback&, int, int) {}

std::string TorvexNet::getUrl(NET_ACT) const {
    return {};
}

bool TorvexNet::checkResponeDataStatus(NET_ACT, const std::string&) {
    return true;
}

bool TorvexNet::downloadFile(const std::string&, const std::string&, const DownloadCallback&,
                             const std::string&) {
    return false;
}
