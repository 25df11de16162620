/*
 * Checks the two payload formats of the SDK, the scrambled and the compressed one, by round trips
 * and by fixed payloads whose text is known. Input that is damaged, foreign or too long when
 * expanded gives an empty text instead of an error.
 */
#include "torvex_sdk/TorvexClass/tools/Payload.h"

#include <gmock/gmock.h>

#include "tests/tools/Payloads.h"
#include "torvex_sdk/TorvexClass/config/TorvexTool.h"

namespace {

/// Returns a text that neither compresses well nor fits into one buffer.
std::string longText() {
    // As 100'003 is a prime, no remainder occurs twice. The largest product, 99'999 * 7919 =
    // 791'892'081, still fits into an int.
    std::string text;
    for (int i = 0; i < 100'000; i++)
        text += std::to_string(i * 7919 % 100'003);
    return text;
}

TEST(PayloadTest, ServersAndTheSdkReadEachOthersScrambledTexts) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    EXPECT_EQ(tool->decrypt("x4HIsAAAAAAxCA6AWtkytkx8SR1js0IgqxAUHFvOwIAwxAA=A"), R"({"level":12})");
    for (const std::string& text : {std::string(), std::string("ü{}"), longText()}) {
        const std::string payload = tool->encrypt(text);
        EXPECT_THAT(payload.substr(0, 200), testing::MatchesRegex("[-_=a-zA-Z0-9]+"));
        EXPECT_EQ(tool->decrypt(payload), text);
    }
    // The text has 13 bytes with a zero after the ninth, and what follows the zero does not come
    // through.
    EXPECT_EQ(unscramble(tool->encrypt(std::string("up to the\0end", 13))), "up to the");
    EXPECT_NE(tool->encrypt(longText()), tool->encrypt(longText())) << "fillers are random";
}

TEST(PayloadTest, CompressedTextsKeepEveryByte) {
    const TorvexTool* const tool = TorvexTool::getInstance();
    const std::string bytes("a\0b", 3);
    EXPECT_EQ(tool->compress(bytes), "eJxLZEgCAAGIAMQ=");
    EXPECT_EQ(tool->decompress("eJxLZEgCAAGIAMQ="), bytes);
    EXPECT_EQ(tool->decompress(tool->compress(longText())), longText());
    EXPECT_EQ(tool->decompress("H4sIAAAAAAACA6tWykktS81RsjI0qgUAFHOvIwwAAAA="), R"({"level":12})") << "gzip";
}

TEST(PayloadTest, ATextThatExpandsWithoutEndReadsAsEmpty) {
    // 1 << 20 = 1'048'576 bytes still come back whole. One byte more gives an empty text, not a
    // shortened one.
    const std::string longest(1 << 20, '0');
    EXPECT_EQ(decompressPayload(compressPayload(longest)), longest);
    EXPECT_EQ(decompressPayload(compressPayload(longest + "0")), "");
}

TEST(PayloadTest, OtherTextsReadAsEmpty) {
    // The last text is the valid payload from above with one character changed near its end.
    for (const char* text : {"", "x", R"({"status":1,"data":"plain"})", "eJxLZEgCAAGIAMU="}) {
        EXPECT_EQ(unscramblePayload(text), "") << text;
        EXPECT_EQ(decompressPayload(text), "") << text;
    }
}

}  // namespace
