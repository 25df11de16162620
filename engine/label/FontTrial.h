#pragma once

#include <string>

namespace engine {

/// Tries a file that has come from a server and may be a font. Returns false if it is one that takes seconds
/// to open, or with a letter that needs more than a quarter of a second of processor time or has too many
/// parts. No honest font is like that on any phone. Blocks for some seconds if the font has many letters. Any
/// thread but the main one may call it.
bool hasQuickLetters(const std::string& fullPath);

}  // namespace engine
