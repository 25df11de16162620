#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "tests/lumora/SceneTest.h"

namespace lumora {

/// Reads scenes that consist of one node.
class LoaderTest : public SceneTest {
protected:
    using Properties = std::initializer_list<std::pair<std::string, SceneValue>>;

    /// The node, which stands in the running scene; null when it is of another class.
    template <typename T>
    T* load(const std::string& type, const Properties& properties = {}, engine::RefCounted* owner = nullptr) {
        SceneBuilder builder;
        const SceneNode root = builder.root(type);
        for (const auto& [name, value] : properties)
            root.set(name, value);
        engine::Node* const node = read(builder, owner);
        if (node)
            scene->addChild(node);
        T* const typed = dynamic_cast<T*>(node);
        EXPECT_TRUE(typed) << type;
        return typed;
    }
};

}  // namespace lumora
