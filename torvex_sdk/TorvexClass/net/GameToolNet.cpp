#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <cstdlib>
#include <string_view>

#include "torvex_sdk/TorvexClass/tools/Payload.h"

GameToolNet* GameToolNet::getInstance() {
    static auto* const instance = new GameToolNet();
    return instance;
}

std::string GameToolNet::encrypt(const std::string& text) const {
    return scramblePayload(text, [] {
        constexpr std::string_view characters =
            "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
        return characters[std::rand() % characters.size()];
    });
}
