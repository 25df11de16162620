#pragma once

#include <string>

#include "content/scenes/Scenes.h"

namespace content {

/// What every dialog consists of: a shade over the screen, and a panel with a title and buttons that moves in
/// and out. They are the members "shade" and "panel". Positions are measured from the panel's centre. At rest
/// the dialog is fully shown.
class DialogFrame {
public:
    static constexpr float width = 560;
    static constexpr float enterSeconds = 0.4f;
    static constexpr float leaveSeconds = 0.25f;

    /// Adds the scene `name` to `scenes`, which also receives the scenes of the buttons and must outlive the
    /// frame. The panel's centre is `y` above the screen's.
    DialogFrame(Scenes& scenes, const std::string& name, const std::string& className, float height,
                float y = 0);

    SceneBuilder& scene() const { return scene_; }
    const SceneNode& root() const { return root_; }
    /// Returns the node that moves with the panel and is drawn behind it.
    const SceneNode& backdrop() const { return backdrop_; }
    const SceneNode& panel() const { return panel_; }

    /// These make a timeline begin with the dialog's entrance or exit, and return it.
    SceneSequence addEntrance(const std::string& name, float duration = enterSeconds) const;
    SceneSequence addExit(const std::string& name = "out") const;
    /// Adds the timelines of a plain dialog: "in", which plays by itself, and "out".
    void addMotion() const;

    /// These put a banner, which is pink, blue or orange, on the panel's upper edge. `words` is a key of
    /// texts/scenes.txt. The second shows the label "lbLevel".
    void addTitle(const std::string& words, const std::string& colour = "pink") const;
    void addLevelTitle(const std::string& colour = "pink") const;
    void addCloseButton(const std::string& member) const;
    /// Adds a hollow that sets its content off.
    void addWell(float y, float height) const;
    /// Adds an orange, green, pink or blue button. Orange is for the one that leads on.
    SceneNode addTextButton(const std::string& member, const std::string& colour, const std::string& words,
                            float y, float buttonWidth = 340) const;

private:
    SceneNode addBanner(const std::string& colour) const;

    Scenes& scenes_;
    SceneBuilder& scene_;
    float top_;
    SceneNode root_;
    SceneNode shade_;
    SceneNode panel_;
    SceneNode backdrop_;
};

/// Adds the picture of a panel around the origin.
void addPanel(const SceneNode& parent, float width, float height);

/// Adds a line of plain dark text, for a panel. `words` is a key of texts/scenes.txt, as above.
SceneNode addNote(const SceneNode& parent, const std::string& words, float y, float scale = 0.7f,
                  float width = 490);

/// Adds the members `placeholder` and "nd_" + `placeholder`, with which the game points a hand at (x, y).
void addHandPlace(const SceneNode& parent, const std::string& placeholder, float x, float y);

/// Adds rays of light that keep turning, about 512 wide.
SceneNode addRays(const SceneNode& parent, float x, float y, float scale);

}  // namespace content
