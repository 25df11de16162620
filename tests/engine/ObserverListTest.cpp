/*
 * Checks that observers are called in the order they were added and that one changing its text
 * does not affect the next.
 */
#include "engine/base/ObserverList.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

TEST(ObserverListTest, CallsInOrderWithACopyForEach) {
    engine::ObserverList<std::string> list;
    std::vector<std::string> heard;
    list.append([&](std::string text) {
        text += " first";
        heard.push_back(text);
    });
    list.append([&](const std::string& text) {
        heard.push_back(text + " second");
        // Adds an observer during the first notification, which must not reach it until the
        // second.
        if (heard.size() == 2)
            list.append([&](const std::string& later) { heard.push_back(later + " third"); });
    });

    list.notify("a");
    EXPECT_THAT(heard, ElementsAre("a first", "a second"));
    heard.clear();
    list.notify("b");
    EXPECT_THAT(heard, ElementsAre("b first", "b second", "b third"));
}

}  // namespace
