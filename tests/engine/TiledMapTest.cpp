/*
 * Parses small map texts from memory and checks the objects they yield, above all the change from
 * heights that count downwards in the file to heights that count upwards in the game.
 */
#include "engine/map/TiledMap.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(TiledMapTest, ObjectsCountFromTheLowerLeftCorner) {
    const auto map = TiledMap::parse(R"(<?xml version="1.0"?>
        <map orientation="orthogonal" width="10" height="20" tilewidth="64" tileheight="50">
          <objectgroup name="other"><object id="9" x="1" y="1"/></objectgroup>
          <objectgroup name="nodeLayer">
            <object id="1" name="b" x="10.5" y="300" width="114" height="100">
              <properties><property name="level" value="7"/><property name="x" value="no"/></properties>
            </object>
            <object id="2" name="a" x="20" y="1000"/>
            <object id="3" gid="5" x="30" y="400" width="50" height="50"/>
          </objectgroup>
        </map>)");
    ASSERT_TRUE(map);
    const ValueVector& objects = map->getObjects("nodeLayer");
    ASSERT_EQ(objects.size(), 3u);

    const ValueMap& first = objects[0].asValueMap();
    EXPECT_EQ(first.at("x"), Value(10.5f));
    // The map is 20 x 50 = 1000 high. The object's upper edge is at 300 and its height is 100, so
    // its lower edge is at 1000 - 300 - 100 = 600.
    EXPECT_EQ(first.at("y"), Value(600.0f));
    EXPECT_EQ(first.at("name"), Value("b"));
    // Properties stay text and join the attributes in one map, but the property "x" does not
    // replace the real x.
    EXPECT_EQ(first.at("level"), Value("7"));
    EXPECT_EQ(objects[1].asValueMap().at("y"), Value(0.0f));
    // An object with a gid is placed by its lower edge, so its height is not taken off: 1000 - 400
    // = 600.
    EXPECT_EQ(objects[2].asValueMap().at("y"), Value(600.0f));
    EXPECT_TRUE(map->getObjects("absent").empty());
}

TEST(TiledMapTest, WhatIsNoMapGivesNone) {
    for (const char* text : {"", "<map", "<plist/>", "<map><objectgroup></map>"})
        EXPECT_EQ(TiledMap::parse(text), nullptr) << text;
    EXPECT_EQ(TiledMap::load("no such map.tmx"), nullptr);
}

}  // namespace
}  // namespace engine
