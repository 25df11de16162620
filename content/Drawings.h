#pragma once

#include <map>
#include <pugixml.hpp>
#include <string>

#include "content/Script.h"

namespace content {

/// Where an element's attribute `at="X Y ANGLE SCALE_X SCALE_Y"` puts it. Numbers may be left out from the
/// end.
struct Placement {
    float x = 0;
    float y = 0;
    float angle = 0;
    float scaleX = 1;
    float scaleY = 1;

    static Placement parse(const std::string& text);
};

/// The content's SVG drawings and their palette. Drawings use a few additions to SVG, which README.md
/// describes; this class translates them into plain SVG. Its operations throw an Error for a file that cannot
/// be read and for a reference to something that does not exist.
class Drawings {
public:
    /// `folder` holds palette.svg and the folder "pictures".
    explicit Drawings(std::string folder);

    /// Returns the root of a drawing, which is named by its path below "pictures" without the extension.
    /// Its repetitions and inclusions are written out. The node stays valid as long as this object.
    pugi::xml_node get(const std::string& name);

    /// Returns a self-contained SVG document that shows `root` in the colour and variant that `look` names.
    /// `root` is the root of the drawing `name`, or an edited copy of it.
    std::string toPlainSvg(const std::string& name, pugi::xml_node root, const Words& look);

    /// Writes the rule from which the build learns that `target` depends on every file that was read.
    void writeDependencies(const std::string& path, const std::string& target) const;

private:
    class Translation;

    pugi::xml_node load(const std::string& path);
    /// Writes out the repetitions and inclusions in the element. `values` are those of the enclosing
    /// repetitions.
    void unfold(pugi::xml_node element, const Words& values);

    std::string folder_;
    std::map<std::string, pugi::xml_document> files_;
    pugi::xml_node palette_;
};

}  // namespace content
