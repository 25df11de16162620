/*
 * Builds the content of a house ad in memory: four scenes, the sprite sheets that name their
 * pictures, and the pictures. The scenes refer to pictures by frame name, the sheets tie a frame
 * name to a picture file, and makeFiles() puts both under the ad's folder. makeArchive() then
 * packs that list. Names therefore have to agree between the scene functions and makeFiles().
 */
#include "services/HouseAd.h"

#include "engine/ui/Control.h"
#include "lumora/tools/SceneBuilder.h"
#include "tests/tools/ZipFile.h"

using namespace lumora::values;
using engine::Vec2;
using lumora::PositionReferenceCorner;
using lumora::PositionUnit;
using lumora::SceneBuilder;
using lumora::SceneNode;
using lumora::SceneSequence;
using lumora::SceneValue;
using lumora::SizeUnit;
using lumora::TargetType;

namespace {

/// Returns a position in percent of the screen.
SceneValue onScreen(float x, float y) {
    return position(x, y, PositionReferenceCorner::BottomLeft, PositionUnit::Percent, PositionUnit::Percent);
}

/// The picture shows the button, and this takes its taps.
void addButton(const SceneNode& parent, const std::string& member, const std::string& callback, Vec2 center,
               float width) {
    parent.child("CCControlButton")
        .member(member, TargetType::DocumentRoot)
        .set("preferedSize", size(width, 60))
        .set("position", position(center.x, center.y))
        .set("ccControl",
             blockControl(callback, TargetType::DocumentRoot, engine::ControlEvent::touchUpInside));
}

/// Returns the full-screen scene: a background, two buttons, and the strip of other apps.
std::string screenScene(const HouseAd& ad) {
    SceneBuilder scene;
    // The scene opens by itself, while the closing sequence has to be started by whoever shows the
    // ad. It moves the wrapper's center from 50 to -50 percent of the screen's height, and the
    // background stays where it is.
    const SceneSequence open = scene.sequence("open", 0.2f);
    const SceneSequence close = scene.sequence("close", 0.2f);
    scene.autoPlay(open);
    const SceneNode root = scene.root("OrvInterstitialAd")
                               .set("contentSize", size(100, 100, SizeUnit::Percent, SizeUnit::Percent));
    root.child("CCSprite")
        .member("ndBg", TargetType::DocumentRoot)
        .set("displayFrame", spriteFrame("bg.png"))
        .set("position", onScreen(50, 50));
    const SceneNode wrapper =
        root.child("CCLayer")
            .member("layerWrapper", TargetType::DocumentRoot)
            .set("contentSize", size(640, 1136))
            .set("ignoreAnchorPointForPosition", check(false))
            .set("position", onScreen(50, 50))
            .animate(close, "position", {{0, onScreen(50, 50)}, {0.2f, onScreen(50, -50)}});
    // The position is half of 640 by 1136, the wrapper's center. The condition is the same as in
    // makeFiles(), so the scene doesn't ask for a frame whose sheet is left out.
    if (!ad.front.png.empty())
        wrapper.child("CCSprite")
            .set("displayFrame", spriteFrame("front.png"))
            .set("position", position(320, 568));
    // Both centers are in the wrapper's coordinates. With a width of 60, the close button reaches
    // from 570 to 630 and stays within the wrapper's 640. The download button reaches from 150 to
    // 490.
    addButton(wrapper, "btnClose", "onCloseClick", HouseAd::closeButton, 60);
    addButton(wrapper, "btnDownload", "onDownloadClick", HouseAd::downloadButton, 340);
    wrapper.child("CCNode").member("nodeTableView", TargetType::DocumentRoot);
    return scene.ccbiBytes();
}

/// Returns a strip that stays empty unless its first timeline plays.
std::string stripScene() {
    // The scale starts at 0, and the timeline brings it to 1 within 0.1 seconds. A loader that
    // ignores the automatic sequence thus shows nothing.
    SceneBuilder scene;
    const SceneSequence appear = scene.sequence("appear", 0.1f);
    scene.autoPlay(appear);
    scene.root("TorvexTableViewLayer")
        .set("contentSize", size(640, HouseAd::cellSize))
        .animate(appear, "scale", {{0, scaleLock(0, 0)}, {0.1f, scaleLock(1, 1)}})
        .child("CCNode")
        .member("nodeSlide", TargetType::DocumentRoot)
        .set("contentSize", size(640, HouseAd::cellSize));
    return scene.ccbiBytes();
}

/// Returns a cell that stays empty unless its first timeline plays.
std::string cellScene() {
    // Here the inner node is scaled and not the root, so the cell itself keeps its size
    // throughout.
    SceneBuilder scene;
    const SceneSequence appear = scene.sequence("appear", 0.1f);
    scene.autoPlay(appear);
    scene.root("TorvexTableViewCell")
        .set("contentSize", size(HouseAd::cellSize, HouseAd::cellSize))
        .child("CCNode")
        .member("nodeIconAd", TargetType::DocumentRoot)
        .set("contentSize", size(HouseAd::cellSize, HouseAd::cellSize))
        .animate(appear, "scale", {{0, scaleLock(0, 0)}, {0.1f, scaleLock(1, 1)}});
    return scene.ccbiBytes();
}

/// Returns an icon that becomes visible when it opens.
std::string iconScene(const HouseAd& ad) {
    // Unlike the other scenes, this one has no automatic sequence, so "open" has to be started
    // from outside. The root is named after the ad, as the icon's files are.
    SceneBuilder scene;
    const SceneSequence open = scene.sequence("open", 0.1f);
    // As floats, odd sizes keep their half: a width of 125 puts the center at 62.5.
    const auto width = static_cast<float>(ad.icon.width);
    const auto height = static_cast<float>(ad.icon.height);
    scene.root(ad.name + "_adIcon")
        .set("contentSize", size(width, height))
        .child("CCSprite")
        .set("displayFrame", spriteFrame("icon.png"))
        .set("position", position(width / 2, height / 2))
        .animate(open, "scale", {{0, scaleLock(0, 0)}, {0.1f, scaleLock(1, 1)}});
    return scene.ccbiBytes();
}

std::string makeSheetOf(const std::string& frame, const std::string& file, const HouseAd::Picture& picture) {
    return HouseAd::makeSheet(frame, file, picture.width, picture.height);
}

}  // namespace

// A picture of 860 by 1400 gets the rectangle {{0,0},{860,1400}} and the source size {860,1400}.
// The frame covers the file only if the given size is the picture's real one. Both names go into
// the XML unchanged, so they must not contain characters that XML reserves.
std::string HouseAd::makeSheet(const std::string& frame, const std::string& file, int width, int height) {
    const std::string size = std::to_string(width) + "," + std::to_string(height);
    return R"(<plist version="1.0"><dict><key>frames</key><dict><key>)" + frame +
           R"(</key><dict><key>textureRect</key><string>{{0,0},{)" + size +
           R"(}}</string><key>spriteSourceSize</key><string>{)" + size +
           R"(}</string></dict></dict><key>metadata</key><dict><key>format</key><integer>3</integer>
           <key>textureFileName</key><string>)" +
           file + "</string></dict></dict></plist>";
}

// The file names carry the folder, but the sheets name their pictures without it, because both lie
// side by side.
std::vector<std::pair<std::string, std::string>> HouseAd::makeFiles() const {
    const std::string folder = name + "/";
    const std::string iconName = name + "_adIcon";
    std::vector<std::pair<std::string, std::string>> files{
        {folder + "OrvInterstitialAd.ccbi", screenScene(*this)},
        {folder + "TorvexTableViewLayer.ccbi", stripScene()},
        {folder + "TorvexTableViewCell.ccbi", cellScene()},
        {folder + "ad.plist", makeSheetOf("bg.png", "orvAdPng.png", background)},
        {folder + "orvAdPng.png", background.png},
        {folder + iconName + ".ccbi", iconScene(*this)},
        {folder + iconName + ".plist", makeSheetOf("icon.png", iconName + ".png", icon)},
        {folder + iconName + ".png", icon.png}};
    // The front picture is optional, and its sheet and file come or stay away together.
    if (!front.png.empty()) {
        files.emplace_back(folder + "front.plist", makeSheetOf("front.png", "orvAdPng_front.png", front));
        files.emplace_back(folder + "orvAdPng_front.png", front.png);
    }
    return files;
}

std::string HouseAd::makeArchive() const {
    std::vector<std::pair<std::string, std::string>> files = makeFiles();
    // The empty entry whose name ends in a slash stands for the folder itself. It goes to the
    // front, ahead of the files inside it.
    files.insert(files.begin(), {name + "/", ""});
    return makeZip(files);
}
