/*
 * Checks that a shared command pool hands out a different command for each call within a frame,
 * starts again with the same commands in the next frame, and leaves commands where they are when
 * many more are needed.
 */
#include "lumora/bake/CommandBuff.h"

#include "tests/engine/EngineTest.h"

namespace {

class CommandBuffTest : public engine::EngineTest {
protected:
    ~CommandBuffTest() override { CommandBuff::destroyInstance(); }

    CommandBuff* const pool = CommandBuff::getInstance();
};

TEST_F(CommandBuffTest, EachFrameReusesTheCommandsOfTheLast) {
    engine::TrianglesCommand* const first = pool->nextFreeCommand();
    EXPECT_NE(pool->nextFreeCommand(), first);
    step();
    EXPECT_EQ(pool->nextFreeCommand(), first);
}

TEST_F(CommandBuffTest, CommandsStayInPlaceWhenTheyRunOut) {
    engine::TrianglesCommand* const first = pool->nextFreeCommand();
    first->transform = engine::Mat4::translation(7, 0, 0);
    engine::TrianglesCommand* last = nullptr;
    for (int i = 0; i < 30'000; ++i)
        last = pool->nextFreeCommand();
    EXPECT_EQ(first->transform, engine::Mat4::translation(7, 0, 0));
    step();
    EXPECT_EQ(pool->nextFreeCommand(), first);
    // The first command is taken already, so 29,999 more calls leave the 30,001st, which was the
    // last of the frame before.
    for (int i = 1; i < 30'000; ++i)
        pool->nextFreeCommand();
    EXPECT_EQ(pool->nextFreeCommand(), last);
}

}  // namespace
