#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/scenes/Motions.h"
#include "content/scenes/Nodes.h"

namespace content {

/// Scenes, keyed by the file name that the game loads, without the extension.
using Scenes = std::map<std::string, lumora::SceneBuilder>;

/// Makes the build write the scenes that a function returns. Each source file of scenes ends with one:
///
///     const SceneSource source(startScreen);
class SceneSource {
public:
    using Function = Scenes (*)();

    explicit SceneSource(Function function) { all().push_back(function); }

    static std::vector<Function>& all() {
        static std::vector<Function> functions;
        return functions;
    }
};

}  // namespace content
