/*
 * Parses atlas texts through readAtlas(), which supplies white textures for the pages, and checks
 * the regions found or the refusal. The format works line by line: a region belongs to the page
 * above it, and "rotated" and "trimmed" change the region above them.
 */
#include "skeleton/Atlas.h"

#include "tests/skeleton/SkeletonFixture.h"

namespace skeleton {

TEST(AtlasTest, ReadsPagesAndRegionsInOrder) {
    // Windows line ends, a comment, a blank line and names with spaces must all be accepted.
    const engine::RefPtr<Atlas> atlas = readAtlas(
        "# drawn in spring\r\n"
        "page 64 32 first page.png\r\n"
        "region 1 2 10 20 left hand\r\n"
        "rotated\r\n"
        "trimmed 3 -4 30 40\r\n"
        "\r\n"
        "page 16 16 second.png\r\n"
        "region 0 0 16 16 head\r\n");
    ASSERT_TRUE(atlas);
    ASSERT_EQ(atlas->getRegions().size(), 2u);

    const AtlasRegion& hand = *atlas->findRegion("left hand");
    EXPECT_EQ(&hand, &atlas->getRegions()[0]);
    EXPECT_EQ(atlas->getPageOf(hand).name, "first page.png");
    EXPECT_TRUE(hand.rotated);
    // The region takes 10 by 20 on the page. It lies rotated there, so its upright size is 20 by
    // 10.
    EXPECT_EQ(hand.getTrimmedSize(), engine::Size(20, 10));
    EXPECT_EQ(hand.offset, engine::Vec2(3, -4));
    EXPECT_EQ(hand.originalSize, engine::Size(30, 40));
    EXPECT_EQ(atlas->getPageOf(*atlas->findRegion("head")).name, "second.png");
    EXPECT_EQ(atlas->findRegion("tail"), nullptr);
}

TEST(AtlasTest, TheFirstOfTwoRegionsWithOneNameIsFound) {
    const engine::RefPtr<Atlas> atlas = readAtlas("page 64 32 a.png\nregion 1 2 3 4 a\nregion 5 6 7 8 a");
    EXPECT_EQ(atlas->findRegion("a"), &atlas->getRegions().front());
}

TEST(AtlasTest, LooksForPagesBesideItself) {
    WhitePages pages;
    const engine::RefPtr<Atlas> atlas = engine::adopt(new Atlas());
    ASSERT_TRUE(atlas->initWithText("page 1 1 page.png", "assets/bee/bee.atlas", pages));
    EXPECT_EQ(pages.lastPath, "assets/bee/page.png");
}

TEST(AtlasTest, RefusesWhatItCannotUnderstand) {
    // In order: no page at all, a region before its page, a page without width, a page without a
    // name, "rotated" without a region, a negative height, a size that is not a number, too few
    // numbers after "trimmed", and an unknown word.
    for (const char* text : {"", "region 0 0 1 1 homeless", "page 0 10 flat.png", "page 10 10", "rotated",
                             "page 1 1 a.png\nregion 0 0 1 -1 a", "page 1 1 a.png\nregion 0 0 nan 1 a",
                             "page 1 1 a.png\nregion 0 0 1 1 a\ntrimmed 0 0", "page 1 1 a.png\ntwisted"}) {
        EXPECT_FALSE(readAtlas(text)) << text;
    }
}

}  // namespace skeleton
