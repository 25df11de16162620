#pragma once

#include <string>

namespace engine {

/// Remembers which files could not be used. Everything that shows such a file asks for it again, and finding
/// out that it is damaged can take as long as reading it: a scene with a thousand sprites of one damaged
/// picture would hold up the game for minutes. A file is forgotten after some seconds, and once it has
/// changed. Any thread may call this.
class FailedFiles {
public:
    /// `name` is resolved through the search paths.
    static void add(const std::string& name);
    /// Does the same for a file that lacks only another one, such as a font without its picture. That may
    /// come at any time, so the file counts as failed only once a megabyte was read in vain.
    static void addIncomplete(const std::string& name);
    static bool contains(const std::string& name);
};

}  // namespace engine
