#pragma once

#include <map>
#include <pugixml.hpp>
#include <string>

#include "content/Script.h"

namespace content {

/// The content's SVG drawings and their palette. Drawings use a few additions to SVG, which README.md
/// describes; this class translates them into plain SVG. Its operations throw an Error for a file that cannot
/// be read and for a reference to something that does not exist.
class Drawings {
public:
    /// `folder` holds palette.svg and the folder "pictures".
    explicit Drawings(std::string folder);

    /// Returns the root of a drawing, which is named by its path below "pictures" without the extension. The
    /// node stays valid as long as this object.
    pugi::xml_node get(const std::string& name);

    /// Returns a self-contained SVG document that shows `root` in the colour and variant that `look` names.
    /// `root` is the root of the drawing `name`, or an edited copy of it.
    std::string toPlainSvg(const std::string& name, pugi::xml_node root, const Words& look);

    /// Writes the rule from which the build learns that `target` depends on every file that was read.
    void writeDependencies(const std::string& path, const std::string& target) const;

private:
    class Translation;

    pugi::xml_node load(const std::string& path);

    std::string folder_;
    std::map<std::string, pugi::xml_document> files_;
    pugi::xml_node palette_;
};

}  // namespace content
