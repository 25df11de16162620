#include "torvex_sdk/TorvexClass/net/GameToolNet.h"

#include <gmock/gmock.h>

#include "tests/tools/Payloads.h"

namespace {

TEST(GameToolNetTest, TheServerCanReadAScrambledPayloadFromAUrl) {
    std::string squares;
    for (int i = 0; i < 500; i++)
        squares += std::to_string(i * i);
    for (const std::string& text : {std::string(), squares}) {
        const std::string payload = GameToolNet::getInstance()->encrypt(text);
        EXPECT_THAT(payload, testing::MatchesRegex("[-_=a-zA-Z0-9]+"));
        EXPECT_EQ(unscramble(payload), text);
    }
}

}  // namespace
