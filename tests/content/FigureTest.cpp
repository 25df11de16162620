/*
 * Builds animated figures from SVG drawings and a script, plays them and compares the colours of
 * single points with what the script asks for. A test first builds, which writes the drawings,
 * motions and script and runs the tool. It then loads a figure into the scene and shows an
 * animation at some time, which takes the picture that the colour checks read. Each further moment
 * needs another call of show.
 */
#include <gmock/gmock.h>

#include "content/figures/tool/FigureScript.h"
#include "skeleton/SkeletonNode.h"
#include "tests/tools/Picture.h"
#include "tests/tools/TestAssets.h"

namespace content {
namespace {

using engine::Color3B;
using testing::AllOf;
using testing::HasSubstr;

constexpr Color3B empty{0, 0, 0}, red{255, 0, 0}, blue{0, 0, 255}, white{255, 255, 255};

// A body in the chosen colour with two white arms, and a hidden hat that comes from another drawing.
constexpr const char* doll = R"svg(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-40 -40 80 80" with="red">
  <g part="body">
    <use href="#square" fill="$hue.body"/>
    <rect part="arm" at="10 0" pivot="4 0" x="4" y="-3" width="20" height="6" fill="#ffffff" mirror="0"/>
  </g>
  <use part="hat" hidden="" at="0 -30" href="hat.svg"/>
</svg>)svg";

/// Builds figures from the doll and shows them in the middle of the view.
class FigureTest : public testing::Test {
protected:
    // The picture is twice this wide and high and the node stands at this point, so the drawing's
    // origin is at the pixel 64,64.
    static constexpr int middle = 64;

    void build(const std::string& script) {
        files_.write("palette.svg", R"(<svg><colour name="red" body="#ff0000"/>
            <colour name="blue" alias="colour3" body="#0000ff"/>
            <defs><rect id="square" x="-10" y="-10" width="20" height="20"/></defs></svg>)");
        files_.write("pictures/hat.svg", R"(<svg><use href="#square" with="blue" fill="$hue.body"/></svg>)");
        files_.write("pictures/doll.svg", doll_);
        const std::string motions = files_.write("motions.txt",
                                                 "motion slide x linear 0:0 1:1\n"
                                                 "motion rotate turn 0:0 1:1\n"
                                                 "motion blink -eyes\n");
        Drawings drawings(files_.path());
        buildFigures(files_.write("script.txt", script), motions, &drawings, files_.path("work"),
                     files_.path());
        // Comes after the build, because the same object has by then gathered what was read.
        drawings.writeDependencies(files_.path("rule.d"), "target");
    }

    void load(const std::string& name = "doll", const std::string& atlas = "doll") {
        stage_.scene()->removeAllChildren();
        node_ = skeleton::SkeletonNode::createWithBinaryFile(name + ".skel", atlas + ".atlas");
        ASSERT_TRUE(node_);
        node_->setPosition({middle, middle});
        stage_.scene()->addChild(node_.get());
        // Takes the node off the scheduler, so that its animation advances in show alone.
        node_->unscheduleUpdate();
    }

    void show(const char* animation, float time) {
        // Starting the animation again makes `time` count from its beginning, not from the moment
        // shown before.
        EXPECT_TRUE(node_->setAnimation(0, animation, false));
        node_->update(0);
        node_->update(time);
        picture_.take();
    }

    /// Returns the colour at a point in the drawing's coordinates.
    Color3B at(int x, int y) const { return picture_.color(middle + x, middle - y); }

    std::string doll_ = doll;
    TestAssets files_;
    SteppedEngine stage_;
    Picture picture_{stage_, 2 * middle, 2 * middle};
    engine::RefPtr<skeleton::SkeletonNode> node_;
};

TEST_F(FigureTest, PartsAndLooksChangeAtTheirTimes) {
    // The pattern a{3} gives the name a3 and sets $1 to 3, so the look is colour3, the palette's
    // alias for blue. It is worn from 0.2 to 0.6, while the hat appears at 0.5 and stays.
    build("skeleton doll doll\nplay a{3} 1 +hat@0.5 =colour$1@0.2-0.6 blink\nplay null 1 -all");
    load();
    show("a3", 0.1f);
    EXPECT_EQ(at(0, 0), red);
    EXPECT_EQ(at(0, -30), empty);
    show("a3", 0.55f);
    EXPECT_EQ(at(0, 0), blue);
    EXPECT_EQ(at(0, -30), blue);
    show("a3", 1);
    EXPECT_EQ(at(0, 0), red);
    EXPECT_EQ(at(0, -30), blue);
    show("null", 0);
    EXPECT_EQ(at(0, 0), empty);
    EXPECT_EQ(at(25, 0), empty);
}

TEST_F(FigureTest, MirroredPartsTurnAroundTheirPivotsAndFollowTheirParent) {
    build("skeleton doll doll\nplay a 1 rotate:arm@0-0.5*-90 slide:body@0.5*30>90");
    load();
    show("a", 0.5f);
    // The arm's pivot lies at 10 + 4 = 14. Turned by -90 degrees, the arm of length 20 stands
    // upright on it and covers 14,-16, and the mirrored arm does the same at -14.
    for (const int side : {-1, 1}) {
        EXPECT_EQ(at(14 * side, -16), white);
        EXPECT_EQ(at(28 * side, 0), empty);
    }
    show("a", 1);
    // The body has slid 30 down and taken the raised arms along: they now reach from 30 up to 10
    // and cover 14,14.
    EXPECT_EQ(at(0, 30), red);
    EXPECT_EQ(at(14, 14), white);
}

TEST_F(FigureTest, MotionsMadeOfOthersAreFittedIntoTheirTime) {
    // A step rests for half its time and then slides by 20. Two steps fill the seconds 2 to 4, one
    // second each and reversed by -1: at 3.25 the first has given -20 and the second still rests,
    // and at 3.75 it is halfway through its slide, which gives -30.
    build("skeleton doll doll\nmotion step slide@0.5-1*20\nplay a 4 -arm step@2-4*-1~2");
    load();
    for (const auto& [time, x] : {std::pair{2.5f, 0}, {3.25f, -20}, {3.75f, -30}}) {
        show("a", time);
        // The body reaches 10 to each side, so two points 8 from its middle pin its place down to
        // about 2.
        EXPECT_EQ(at(x - 8, 0), red) << time;
        EXPECT_EQ(at(x + 8, 0), red) << time;
    }
}

TEST_F(FigureTest, SkeletonsShareAnAtlasAndMakeUpForTheGamesScale) {
    build("skeleton doll doll\nskeleton small{blue} doll atlas=doll scale=0.5 $1\nplay a 1 -arm");
    load("smallblue");
    // Cancels the scale=0.5 of the script: the body must again reach 10 from its middle, past 8
    // but short of 12.
    node_->setScale(0.5f);
    show("a", 0);
    EXPECT_EQ(at(8, 8), blue);
    EXPECT_EQ(at(12, 8), empty);
    load();
    show("a", 0);
    EXPECT_EQ(at(8, 8), red);
}

TEST_F(FigureTest, SkinsChooseTheLook) {
    // Each pair gives a skin's name and its look, so the skin 2 wears blue.
    build("skeleton doll doll\nskin {1:red,2:blue} $1\nplay a 1");
    load();
    EXPECT_TRUE(node_->setSkin("2"));
    show("a", 0);
    EXPECT_EQ(at(0, 0), blue);
}

TEST_F(FigureTest, ARebuildSeesAChangedDrawingAndReportsWhatItRead) {
    build("skeleton doll doll\nplay a 1 +hat");
    doll_ = replaceAll(doll_, "with=\"red\"", "with=\"blue\"");
    // Builds in the same work folder, where the results of the first build must not hide the
    // change.
    build("skeleton doll doll\nplay a 1 +hat");
    load();
    show("a", 0);
    EXPECT_EQ(at(0, 0), blue);
    EXPECT_THAT(files_.read("rule.d"),
                AllOf(HasSubstr("palette.svg"), HasSubstr("doll.svg"), HasSubstr("hat.svg")));
}

TEST_F(FigureTest, MistakesNameTheirLine) {
    for (const char* line : {"play a 1 jump", "play a 1 slide:leg", "play a 1 slide@0.6-0.4", "play {a,a} 1",
                             "play a", "motion m 0:1", "paly a 1", "play a 1 loop\nmotion loop loop"}) {
        EXPECT_THAT([&] { build(std::string("skeleton doll doll\n") + line); },
                    testing::ThrowsMessage<Error>(HasSubstr("script.txt:2")))
            << line;
    }
}

}  // namespace
}  // namespace content
