#include "content/figures/tool/Rig.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Strings.h"

namespace content {

namespace {

/// The canvas is larger than the view box, which is cut closely around the figure at rest.
constexpr float canvasFactor = 1.75f;
/// This many units are a whole number of pixels.
constexpr float canvasStep = 5;

bool isPart(pugi::xml_node element) {
    const auto isNamedPart = [](pugi::xml_node node) { return bool(node.attribute("part")); };
    return isNamedPart(element) || element.find_node(isNamedPart);
}

/// Adds empty copies of the element and its ancestors to the document, and returns the innermost. They pass
/// on their paint and look. Bones do the rest of their job.
pugi::xml_node copyAncestry(pugi::xml_node element, pugi::xml_document* document) {
    if (element.type() == pugi::node_document)
        return document->root();
    pugi::xml_node copy = copyAncestry(element.parent(), document).append_child(element.name());
    for (const pugi::xml_attribute attribute : element.attributes())
        copy.append_copy(attribute);
    copy.remove_attribute("at");
    copy.remove_attribute("hidden");
    return copy;
}

}  // namespace

Rig::Rig(Drawings* drawings, std::string drawing) : drawings_(drawings), drawing_(std::move(drawing)) {
    const pugi::xml_node root = drawings_->get(drawing_);
    const Words box = splitWords(root.attribute("viewBox").value());
    if (box.size() != 4)
        throw Error(drawing_ + " needs a viewBox");
    const float left = toNumber(box[0]), top = toNumber(box[1]);
    const float farthest = std::max({-left, -top, left + toNumber(box[2]), top + toNumber(box[3])});
    reach_ = std::ceil(farthest * canvasFactor / canvasStep) * canvasStep;
    addPart(root, noParent);
}

void Rig::addPart(pugi::xml_node element, int parent) {
    const int index = int(parts_.size());
    const Placement pivot = Placement::parse(element.attribute("pivot").value());
    const bool isRoot = parent == noParent;
    parts_.push_back({isRoot ? "all" : element.attribute("part").value(),
                      parent,
                      Placement::parse(element.attribute("at").value()),
                      {pivot.x, pivot.y},
                      bool(element.attribute("hidden")),
                      element.attribute("blend").value() == std::string_view("additive") ||
                          (!isRoot && parts_[parent].isAdditive)});
    if (element.attribute("transform"))
        throw Error(drawing_ +
                    ": a part, and a group of parts, is placed with \"at\" instead of \"transform\"");

    // A single shape can be a part too. Its layer is the shape itself, without any elements inside.
    if (!isRoot && element.name() != std::string_view("g")) {
        layers_.push_back({index, {element}});
        return;
    }
    for (const pugi::xml_node child : element.children()) {
        if (child.type() != pugi::node_element || child.name() == std::string_view("defs"))
            continue;
        if (isPart(child)) {
            addPart(child, index);
            continue;
        }
        if (layers_.empty() || layers_.back().part != index)
            layers_.push_back({index, {}});
        layers_.back().elements.push_back(child);
    }
}

std::string Rig::draw(const Layer& layer, const Words& look) const {
    pugi::xml_document document;
    const pugi::xml_node first = layer.elements.front();
    if (isPart(first)) {
        copyAncestry(first, &document);
    } else {
        pugi::xml_node part = copyAncestry(first.parent(), &document);
        for (const pugi::xml_node element : layer.elements)
            part.append_copy(element);
    }
    pugi::xml_node root = document.document_element();
    root.remove_attribute("width");
    root.remove_attribute("height");
    root.attribute("viewBox") =
        engine::format("%g %g %g %g", -reach_, -reach_, 2 * reach_, 2 * reach_).c_str();
    return drawings_->toPlainSvg(drawing_, root, look);
}

int Rig::getCanvasWidth() const {
    return int(std::lround(2 * reach_ * pixelsPerUnit));
}

}  // namespace content
