#pragma once

#include <string>
#include <vector>

#include "content/Drawings.h"
#include "engine/math/Geometry.h"

namespace content {

/// A drawing taken apart into the parts that can move and the pictures that they carry.
class Rig {
public:
    /// A cell of 90 points is about 120 pixels wide on a phone with a width of 1080.
    static constexpr float pixelsPerUnit = 1.4f;
    static constexpr int noParent = -1;

    /// An element with the attribute "part", or a group that holds such elements.
    struct Part {
        /// Several parts may have the same name. The drawing as a whole is "all".
        std::string name;
        int parent = noParent;
        Placement at;
        /// The point that the part turns and grows around, in its own coordinates.
        engine::Vec2 pivot;
        bool isHidden = false;
        bool isAdditive = false;
    };

    /// Elements of one part that are drawn one after the other, and so make one picture.
    struct Layer {
        int part = 0;
        std::vector<pugi::xml_node> elements;
    };

    /// `drawings` must outlive the rig. Throws an Error if the drawing cannot be read or taken apart.
    Rig(Drawings* drawings, std::string drawing);

    /// Every part comes after its parent.
    const std::vector<Part>& getParts() const { return parts_; }
    /// The rearmost layer comes first.
    const std::vector<Layer>& getLayers() const { return layers_; }

    /// Returns the layer alone as plain SVG, on a square canvas with the part's origin in its middle.
    std::string draw(const Layer& layer, const Words& look) const;
    /// Returns the canvas's width in pixels.
    int getCanvasWidth() const;

private:
    void addPart(pugi::xml_node element, int parent);

    Drawings* drawings_;
    std::string drawing_;
    /// The distance from the middle of the canvas to its edges.
    float reach_ = 0;
    std::vector<Part> parts_;
    std::vector<Layer> layers_;
};

}  // namespace content
