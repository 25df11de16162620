#pragma once

#include <string>

namespace engine {

/// Remembers which files could not be decoded. Everything that shows such a file asks for it again, and
/// finding out that it is damaged can take as long as reading it: a scene with a thousand sprites of one
/// damaged picture would hold up the game for minutes. A file is forgotten after some seconds, and once its
/// size has changed. Any thread may call this.
class FailedFiles {
public:
    /// `name` is resolved through the search paths.
    static void add(const std::string& name);
    static bool contains(const std::string& name);
};

}  // namespace engine
