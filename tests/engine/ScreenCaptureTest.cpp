/*
 * Asks for screen captures and checks the file that is written and the report that follows.
 * capture() collects each report in `reports`, so a test can tell a missing report from a repeated
 * one.
 */
#include "engine/app/ScreenCapture.h"

#include <vector>

#include "engine/files/FileUtils.h"
#include "engine/texture/Image.h"
#include "tests/engine/PictureTest.h"
#include "tests/tools/FakeDevice.h"
#include "tests/tools/LogCapture.h"

namespace engine {
namespace {

class ScreenCaptureTest : public PictureTest {
protected:
    using Reports = std::vector<std::pair<bool, std::string>>;

    void capture(const std::string& file) {
        captureScreen([this](bool saved, const std::string& path) { reports.emplace_back(saved, path); },
                      file);
    }

    FakeDevice device;
    Reports reports;
};

TEST_F(ScreenCaptureTest, SavesTheNextFrameUprightAsAJpegAndReportsOnce) {
    openPicture(64, 32);
    capture("shot.jpg");
    EXPECT_EQ(reports, Reports{});
    draw(makeSquare(0, 16, 16, red), 3);
    const std::string path = FileUtils::getInstance()->getWritablePath() + "shot.jpg";
    EXPECT_EQ(reports, (Reports{{true, path}}));

    // These two bytes begin a JPEG file.
    EXPECT_TRUE(FileUtils::getInstance()->getStringFromFile(path).starts_with("\xFF\xD8"));
    const RefPtr<Image> image = adopt(new Image());
    ASSERT_TRUE(image->initWithImageFile(path));
    // Three bytes per pixel, so there is no alpha channel.
    ASSERT_EQ(image->getDataLength(), 64u * 32 * 3);
    const auto redAt = [&](size_t x, size_t y) { return image->getData()[(y * 64 + x) * 3]; };
    // Row 0 is the top of the image. Upside down, the square would appear at (8, 24) instead. The
    // limits leave room for JPEG's losses.
    EXPECT_GT(redAt(8, 8), 240);
    EXPECT_LT(redAt(8, 24), 15);
    EXPECT_LT(redAt(40, 8), 15);
}

TEST_F(ScreenCaptureTest, ReportsAFileThatCannotBeWritten) {
    const LogCapture log;
    // /dev/null is no directory, so no file can be created below it.
    capture("/dev/null/shot.jpg");
    step();
    EXPECT_EQ(reports, (Reports{{false, "/dev/null/shot.jpg"}}));
}

}  // namespace
}  // namespace engine
