/*
 * Turns the object groups of a tile map's XML into vectors of ValueMaps. load() resolves the path
 * and looks in a cache shared by all calls; on a miss it passes the file's text to parse(), which
 * has readObject() convert each object. getObjects() then only looks up the finished vectors.
 */
#include "engine/map/TiledMap.h"

#include <pugixml.hpp>

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

namespace engine {

namespace {

// `mapHeight`, in pixels, is needed to flip y, which the file measures downwards from the top.
Value readObject(const pugi::xml_node& object, float mapHeight) {
    ValueMap values;
    for (const pugi::xml_node property : object.child("properties").children("property")) {
        // The value is in an attribute or, as Tiled writes text of several lines, in the body of
        // the element.
        const pugi::xml_attribute value = property.attribute("value");
        values.insert_or_assign(property.attribute("name").as_string(),
                                Value(value ? value.as_string() : property.text().as_string()));
    }
    // Attributes replace custom properties of the same name. "x" and "y" arrive here as strings,
    // so the floats must be stored after this loop.
    for (const pugi::xml_attribute attribute : object.attributes())
        values.insert_or_assign(attribute.name(), Value(attribute.as_string()));

    // The file gives the bottom edge of a tile object, but the top edge of any other object.
    const float height = object.attribute("gid") ? 0 : object.attribute("height").as_float();
    values.insert_or_assign("x", Value(object.attribute("x").as_float()));
    // In a map 320 pixels high, a rectangle with y 100 and height 40 gets 320 - 100 - 40 = 180,
    // and a tile object gets 220.
    values.insert_or_assign("y", Value(mapHeight - object.attribute("y").as_float() - height));
    return Value(std::move(values));
}

}  // namespace

const TiledMap* TiledMap::load(const std::string& file) {
    static auto* const maps = new std::map<std::string, std::unique_ptr<TiledMap>>();

    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    if (const auto known = maps->find(path); known != maps->end())
        return known->second.get();
    std::unique_ptr<TiledMap> map = parse(FileUtils::getInstance()->getStringFromFile(path));
    // A failure is not cached, so the next call reads the file again.
    if (!map) {
        log("TiledMap: cannot read %s", file.c_str());
        return nullptr;
    }
    return maps->emplace(path, std::move(map)).first->second.get();
}

std::unique_ptr<TiledMap> TiledMap::parse(std::string_view xml) {
    pugi::xml_document document;
    if (!document.load_buffer(xml.data(), xml.size()))
        return nullptr;
    const pugi::xml_node root = document.child("map");
    if (!root)
        return nullptr;

    const float height = root.attribute("height").as_float() * root.attribute("tileheight").as_float();
    auto map = std::make_unique<TiledMap>();
    for (const pugi::xml_node group : root.children("objectgroup")) {
        // Groups of the same name share one vector, in which the objects of the later group follow
        // those of the earlier one.
        ValueVector& objects = map->groups_[group.attribute("name").as_string()];
        for (const pugi::xml_node object : group.children("object"))
            objects.push_back(readObject(object, height));
    }
    return map;
}

const ValueVector& TiledMap::getObjects(std::string_view group) const {
    static const auto* const none = new ValueVector();
    const auto found = groups_.find(group);
    return found == groups_.end() ? *none : found->second;
}

}  // namespace engine
