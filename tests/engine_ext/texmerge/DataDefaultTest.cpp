/*
 * Checks when a keyed JSON document reaches its storage, either a setting or a file in the merge
 * folder. A document gets its key first, which loads what is stored there, then collects changes
 * in memory. It writes them when its background event is dispatched or flush is called.
 */
#include "engine_ext/texmerge/DataDefault.h"

#include "engine/app/Director.h"
#include "engine/events/EventDispatcher.h"
#include "tests/engine_ext/DeviceFolderTest.h"
#include "tests/tools/LogCapture.h"
#include "tests/tools/MemorySettings.h"

namespace mtp {
namespace {

class DataDefaultTest : public DeviceFolderTest {
protected:
    static void goToBackground() {
        engine::Director::getInstance()->getEventDispatcher()->dispatchCustomEvent("background");
    }

    MemorySettings settings;
    LogCapture log;
};

TEST_F(DataDefaultTest, IsWrittenInTheBackgroundIfItHasChanged) {
    DataDefault document(DataDefault::Storage::Setting);
    document.setMainDataKey("x");
    document.setBackEvent("background");
    // The first event name stays in force, so dispatching "background" below still triggers the
    // write.
    document.setBackEvent("ignored");
    goToBackground();
    EXPECT_FALSE(settings.values.contains("x"));

    document.setJsonForKey("a", 1);
    goToBackground();
    EXPECT_EQ(MemorySettings::Value(R"({"a": 1})"), settings.values["x"]);
}

TEST_F(DataDefaultTest, StartsWithWhatIsStored) {
    settings.values["x"] = R"({"a": 1})";
    settings.values["damaged"] = R"({"a": )";
    DataDefault document(DataDefault::Storage::Setting);
    document.setMainDataKey("x");
    EXPECT_EQ(1, document.getIntegerForKey("a", 0));
    document.setMainDataKey("damaged");
    EXPECT_EQ("Texture merging: the data stored as damaged is damaged\n", log.take());
    // A stored text that does not parse leaves the content of the previous key in place.
    EXPECT_EQ(1, document.getIntegerForKey("a", 0));
}

TEST_F(DataDefaultTest, AFileIsWrittenAsSoonAsThatIsPossible) {
    DataDefault document(DataDefault::Storage::File);
    document.setMainDataKey("x");
    document.setJsonForKey("a", 1);
    document.flush();
    EXPECT_EQ("-", read(device + "mergeTexture/x.json")) << "its folder does not exist";

    files.createDirectory(device + "mergeTexture/");
    // The failed write left the change pending, so this flush writes it without a further change.
    document.flush();
    EXPECT_EQ(R"({"a": 1})", read(device + "mergeTexture/x.json"));
}

}  // namespace
}  // namespace mtp
