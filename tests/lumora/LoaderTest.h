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

    /// Loads a node of that type and adds it to the running scene. Returns it, or null if it is not a `T`.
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
