#pragma once

#include <string>

#include "content/fonts/Lettering.h"
#include "lumora/tools/SceneBuilder.h"

// The nodes that scenes are made of. Each `add` function appends a child to `parent` and returns it.
namespace content {

using namespace lumora;
using namespace lumora::values;

/// The target of every member and callback: the root of the scene file that names it.
constexpr TargetType ofRoot = TargetType::DocumentRoot;

/// The scale of a frame that is twice its displayed size, so that it stays sharp on a phone.
constexpr float half = 0.5f;

/// The sprite sheets.
namespace sheets {
constexpr char login[] = "img_game_login.plist";
constexpr char loading[] = "img_game_loading.plist";
constexpr char common[] = "img_game_common.plist";
constexpr char ads[] = "img_game_ads.plist";
constexpr char rainbow[] = "img_game_rainbow.plist";
constexpr char level[] = "img_ig_ui.plist";
constexpr char boosters[] = "img_ig_boost.plist";
constexpr char candies[] = "img_ig_candy.plist";
constexpr char effects[] = "img_plist_efx.plist";
/// For a picture that is a file of its own.
constexpr char loose[] = "";
}  // namespace sheets

SceneValue scaled(float factor);
/// Returns the size of the parent.
SceneValue wholeParent();
/// Returns a position in percent of the parent's size.
SceneValue percentOfParent(float x, float y);
/// Returns the value of "blendFunc" that adds a picture's light to what is behind it.
SceneValue additive();

/// Returns a root that covers the screen. A reader that does not know `className` makes it a QCoreLayer.
SceneNode screenRoot(SceneBuilder& scene, const std::string& className = "QCoreLayer");
/// Returns a root of zero size, whose position is the origin of its content: for buttons, icons and effects.
SceneNode pointRoot(SceneBuilder& scene, const std::string& className = "QCoreLayer");

/// Adds a timeline that repeats until another one is played.
SceneSequence addLoop(SceneBuilder& scene, const std::string& name, float duration);

/// Adds a plain node. Its opacity also applies to its children.
SceneNode addGroup(const SceneNode& parent, float x = 0, float y = 0);
/// Adds a layer that covers the part of the screen that is free of notches and the phone's own bars. Whatever
/// the player reads or taps belongs on it. `screen` must cover the whole screen.
SceneNode addSafeArea(const SceneNode& screen);
/// Adds a group at the centre of the safe area. On a screen without notches, 520 x 1020 around it is always
/// visible. `screen` must cover the whole screen.
SceneNode addStage(const SceneNode& screen);
SceneNode addPicture(const SceneNode& parent, const std::string& sheet, const std::string& frame, float x = 0,
                     float y = 0, float scale = 1);
/// Adds a frame stretched to `width` x `height` around (x, y). Its edges, `border` pixels wide, keep their
/// shape and are drawn at `scale`.
SceneNode addNineSlice(const SceneNode& parent, const std::string& sheet, const std::string& frame, float x,
                       float y, float width, float height, float border, float scale = 1);
/// Adds a label that is centred on (x, y), for numbers and for what the code fills in.
SceneNode addText(const SceneNode& parent, const Lettering& font, const std::string& string, float x, float y,
                  float scale);
/// These add a text in the player's language, which is centred on (x, y) and at most `width` wide. `key` is
/// one of texts/scenes.txt. A phrase is one line, which is drawn smaller if it is too long. A paragraph
/// breaks into lines.
SceneNode addPhrase(const SceneNode& parent, const Lettering& font, const std::string& key, float x, float y,
                    float scale, float width);
SceneNode addParagraph(const SceneNode& parent, const Lettering& font, const std::string& key, float x,
                       float y, float scale, float width);
/// Adds the skeleton NAME.skel with NAME.atlas. Animate its "frame" with skelFrame() to play it.
SceneNode addSkeleton(const SceneNode& parent, const std::string& name, float x = 0, float y = 0,
                      float scale = 1);
/// Embeds another scene file, whose root becomes the member `member` unless that is empty.
SceneNode addScene(const SceneNode& parent, const std::string& member, const std::string& scene, float x = 0,
                   float y = 0);

/// Adds the node of a QCoreBtn that shrinks while pressed, with a control of the given size at its centre.
/// Add the button's sprites to it.
SceneNode addButton(const SceneNode& parent, float width, float height);

}  // namespace content
