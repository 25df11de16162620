/*
 * Checks the parser that turns text of nested blocks and "key = value" lines into a tree of
 * Properties. Well-formed text yields a root without a name that holds the outermost blocks and
 * entries, and malformed text yields a null result. Values are kept as text, and the typed getters
 * interpret them on request.
 */
#include "engine/render/Properties.h"

#include <gtest/gtest.h>

namespace engine {

TEST(PropertiesTest, ReadsNestedBlocksInOrder) {
    const auto root = Properties::createFromText(R"(
        // A glow.
        material glow
        {
            quality = high  // a comment behind the value
            path=images//a b.png
            technique { pass { uniforms { speed = 0.5 } } }
            empty =
            technique second { }
        })");
    ASSERT_TRUE(root);
    EXPECT_EQ(root->getNamespace(), "");
    ASSERT_EQ(root->getBlocks().size(), 1u);

    const Properties& material = *root->getBlocks()[0];
    EXPECT_EQ(material.getNamespace(), "material");
    EXPECT_EQ(material.getId(), "glow");
    // Entries and blocks are separate lists, each in the order of the text, so "empty" follows
    // "path" despite the block between them. Double slashes inside a path stay, but the comment
    // behind "high" is cut along with the blanks before it.
    const std::vector<std::pair<std::string, std::string>> entries{
        {"quality", "high"}, {"path", "images//a b.png"}, {"empty", ""}};
    EXPECT_EQ(material.getEntries(), entries);
    ASSERT_EQ(material.getBlocks().size(), 2u);
    EXPECT_EQ(material.getBlocks()[1]->getId(), "second");
    // The path goes through technique, pass and uniforms.
    const Properties& uniforms = *material.getBlocks()[0]->getBlocks()[0]->getBlocks()[0];
    EXPECT_EQ(uniforms.getFloat("speed"), 0.5f);
}

TEST(PropertiesTest, TellsTypesApart) {
    const auto root = Properties::createFromText(
        "number = -1.5\ntwo = 1, 2\nthree = 1,2,3\nfour = 1, 2, 3, 4\nfive = 1,2,3,4,5\n"
        "matrix = 1,0,0,0, 0,1,0,0, 0,0,1,0, 7,8,9,1\nword = 12px\nflag = true\n");
    ASSERT_TRUE(root);
    using Type = Properties::Type;
    // The count of numbers decides the type: 1, 2, 3, 4 or 16. Five numbers fit none and remain a
    // string, as does "12px", which is a number only in part.
    const std::pair<const char*, Type> types[] = {
        {"number", Type::Number}, {"two", Type::Vector2}, {"three", Type::Vector3},
        {"four", Type::Vector4},  {"five", Type::String}, {"matrix", Type::Matrix},
        {"word", Type::String},   {"flag", Type::String}, {"absent", Type::None}};
    for (const auto& [key, type] : types)
        EXPECT_EQ(root->getType(key), type) << key;

    Vec4 four;
    EXPECT_TRUE(root->getVec4("four", &four));
    EXPECT_EQ(four, (Vec4{1, 2, 3, 4}));
    // A getter refuses a value with too few numbers instead of filling in the rest.
    EXPECT_FALSE(root->getVec4("three", &four));
    Mat4 matrix;
    EXPECT_TRUE(root->getMat4("matrix", &matrix));
    // The translation is the last group of four, so the text lists the matrix column by column.
    EXPECT_EQ(matrix, Mat4::translation(7, 8, 9));
    EXPECT_TRUE(root->getBool("flag"));
    EXPECT_FALSE(root->getBool("word"));
    // The second argument is the result for a value that isn't a number.
    EXPECT_EQ(root->getFloat("word", 3), 3);
}

TEST(PropertiesTest, RefusesMalformedText) {
    // A parser that recursed without a limit would exhaust the stack on 100,000 open blocks
    // instead of returning null.
    std::string deep;
    for (int i = 0; i < 100'000; ++i)
        deep += "a{";
    for (const std::string& text :
         {std::string("material {"), std::string("material"), std::string("}"), std::string("a { } }"),
          std::string("= 1"), std::string("a b c { }"), deep})
        EXPECT_FALSE(Properties::createFromText(text)) << text.substr(0, 20);
    // Empty text is valid and gives a root, unlike the malformed texts above.
    EXPECT_TRUE(Properties::createFromText(""));
}

}  // namespace engine
