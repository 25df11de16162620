/*
 * Checks that the workspace keeps a tree it has loaded and reads it anew once a search path is
 * added, as a hot update does.
 */
#include "lumora/scripting/BehaviacFileManager.h"

#include <gtest/gtest.h>

#include "behaviour/OperationTable.h"
#include "behaviour/Workspace.h"
#include "engine/files/FileUtils.h"
#include "tests/tools/TestAssets.h"

namespace {

TEST(BehaviacFileManager, ATreeIsReadOnceAndAgainAfterAHotUpdate) {
    const TestAssets assets;
    const BehaviacFileManager files;
    const behaviour::OperationTable operations;
    behaviour::Workspace* const workspace = behaviour::Workspace::getInstance();
    const auto load = [&] { return workspace->loadTree("talk", operations, false); };
    assets.write("talk.xml", "<condition>1 == 1</condition>");
    const std::shared_ptr<const behaviour::Tree> old = load();
    ASSERT_TRUE(old);
    EXPECT_EQ(load(), old);

    assets.write("patch/talk.xml", "<condition>1 == 2</condition>");
    // The new path goes before the others, so "talk.xml" is now found in the patch. The next load
    // must return another tree, leaving the test as the sole owner of the old one.
    engine::FileUtils::getInstance()->addSearchPath(assets.path("patch"), true);
    const std::shared_ptr<const behaviour::Tree> updated = load();
    ASSERT_TRUE(updated);
    EXPECT_NE(updated, old);
    EXPECT_EQ(old.use_count(), 1) << "The workspace forgets it.";
    // The workspace is shared by the whole process and would carry the tree into later tests.
    workspace->unloadTrees();
}

}  // namespace
