/*
 * Tests reading XML property lists into Value trees and writing them back. The tests go through
 * parse(), directly or by way of parseBody(), which wraps a fragment in the <plist> element. A
 * refused text gives a null Value, and a reason if the caller passes a string for it.
 */
#include "engine/files/PropertyList.h"

#include <gtest/gtest.h>

#include <string>

namespace engine {
namespace {

// `fault` may be null when a test doesn't need the reason.
Value parse(const std::string& text, std::string* fault = nullptr) {
    return parsePropertyList(text.data(), text.size(), fault);
}

Value parseBody(const std::string& body) {
    return parse("<plist version=\"1.0\">" + body + "</plist>");
}

TEST(PropertyListTest, ReadsASheetAsToolsWriteIt) {
    const Value root = parse(R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
    <!-- a comment -->
    <dict>
        <key>frames</key>
        <dict>
            <key>candy &amp; co.png</key>
            <dict>
                <key>aliases</key> <array/>
                <key>textureRect</key> <string>{{2,2},{30,40}}</string>
                <key>textureRotated</key> <true/>
                <key>scaleRatio</key> <real>0.5</real>
            </dict>
        </dict>
        <key>format</key> <integer> 3 </integer>
    </dict>
</plist>)");
    // The order of keys doesn't count: the sheet has "frames" first. The empty <array/> must
    // become an empty list rather than null, and the blanks around the 3 are ignored.
    const Value expected(ValueMap{
        {"format", Value(3)},
        {"frames", Value(ValueMap{{"candy & co.png", Value(ValueMap{{"aliases", Value(ValueVector())},
                                                                    {"textureRect", Value("{{2,2},{30,40}}")},
                                                                    {"textureRotated", Value(true)},
                                                                    {"scaleRatio", Value(0.5f)}})}})}});
    EXPECT_TRUE(root == expected) << formatPropertyList(root);
}

TEST(PropertyListTest, WhatIsWrittenReadsTheSame) {
    // Each value is one that a careless writer or reader would change. XML parsers turn a bare
    // "\r\n" into "\n", a lone blank is easily taken for space between tags, and "]]>" would end a
    // CDATA section. The lowest integer is written as a subtraction because 2147483648 doesn't fit
    // an int.
    const Value root(ValueMap{{"", Value("")},
                              {"blank", Value(" ")},
                              {"markup", Value("<a href=\"b\">&amp;]]></a>")},
                              {"lines", Value("糖果\r\n\tsecond")},
                              {"float", Value(0.1f)},
                              {"whole float", Value(3.0f)},
                              {"integer", Value(-2147483647 - 1)},
                              {"list", Value(ValueVector{Value(false), Value(ValueMap())})}});
    const Value read = parse(formatPropertyList(root));
    EXPECT_TRUE(read == root) << formatPropertyList(read);
}

TEST(PropertyListTest, ATextMayComeInPieces) {
    // The comment and the CDATA section split the text into "a", "<c>" and " d", which must be
    // joined with the blank kept.
    EXPECT_EQ(parseBody("<string>a<!-- b --><![CDATA[<c>]]> d</string>").asString(), "a<c> d");
}

TEST(PropertyListTest, BrokenListsGiveNothingButAReason) {
    const std::pair<std::string, std::string> cases[] = {
        {"<dict>\n<key>a</key></dict>", "line 2: <key> is wrong here"},  // no value
        {"<dict><string>a</string><string>b</string></dict>", "line 1: <string> is wrong here"},
        {"<dict><key>a</key>\n\n<strnig>b</strnig></dict>", "line 3: <strnig> is wrong here"},
        {"<dict><key>a</key>\n<string>b</strnig></dict>", "line 2: Start-end tags mismatch"},
        {"", "it has no <plist> with a value"},
        {std::string(4 << 20, ' ') + "<array/>", "it is too long"},
    };
    for (const auto& [body, expected] : cases) {
        std::string fault;
        EXPECT_TRUE(parse("<plist>" + body + "</plist>", &fault).isNull());
        EXPECT_EQ(fault, expected);
    }
    EXPECT_TRUE(parse("").isNull());
    // Binary property lists start with these characters; only the XML form is read.
    EXPECT_TRUE(parse("bplist00").isNull());
}

TEST(PropertyListTest, EndlessNestingIsRefused) {
    // Every array is closed, so the text is well formed and the depth is what gets it refused. At
    // 3,000,000 characters, the body is also shorter than the one refused as too long above.
    std::string body;
    for (int i = 0; i < 200000; ++i)
        body += "<array>";
    for (int i = 0; i < 200000; ++i)
        body += "</array>";
    EXPECT_TRUE(parseBody(body).isNull());
}

}  // namespace
}  // namespace engine
