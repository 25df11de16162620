/*
 * Checks that a store whose file holds a record of a higher format version is refused, left
 * unchanged and not restored from a backup, instead of being treated as damaged.
 */
#include <string>
#include <string_view>

#include "kvstore/Log.h"
#include "kvstore/Record.h"
#include "tests/kvstore/StoreFixture.h"

namespace kv {
namespace {

int refusals = 0;

/// A closed store with two values, to which a later build has added a record that this one cannot read.
class LaterFormatTest : public StoreFixture {
protected:
    void SetUp() override {
        open()->setString("level", "12");
        open()->setString("stars", "36");
        close();
        std::string content = readFile(file());
        std::byte* const bytes = reinterpret_cast<std::byte*>(content.data());
        const size_t second = readHeader(bytes, 0).recordSize();
        RecordHeader later = readHeader(bytes, second);
        later.version = formatVersion + 1;
        later.type = ValueType{77};
        // A key far larger than the file: the version has to be judged before the size, or the
        // record would pass for damage.
        later.keySize = UINT32_MAX;
        // The new header goes right behind the second record, where the next one would be.
        writeHeader(bytes, second + readHeader(bytes, second).recordSize(), later);
        writeFile(file(), content);
        content_ = content;
    }

    std::string content_;
};

TEST_F(LaterFormatTest, IsRefusedWithOneLineAndStaysAsItIs) {
    // The fixture silences the log, but here the line about the refusal is counted.
    setLogLevel(LogLevel::Info);
    setLogSink([](LogLevel, std::string_view message) { refusals += message.find("later") != message.npos; });
    EXPECT_FALSE(open());
    setLogSink(nullptr);
    EXPECT_EQ(refusals, 1);
    EXPECT_TRUE(readFile(file()) == content_);
}

TEST_F(LaterFormatTest, IsNoBackupForThisBuild) {
    ASSERT_TRUE(Store::backup("store", folder() + "backup", folder()));
    writeFile(file(), "");
    EXPECT_FALSE(Store::restore("store", folder() + "backup", folder()));
    ASSERT_TRUE(open());
    EXPECT_TRUE(open()->setString("level", "1"));
}

}  // namespace
}  // namespace kv
