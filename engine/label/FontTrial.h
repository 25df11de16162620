#pragma once

#include <string>

namespace engine {

/// Tries a file that has come from a server and may be a font. Returns false if it is one with a letter that
/// needs more than a quarter of a second of processor time, or that has too many parts, which no honest font
/// has on any phone. Blocks for some seconds if the font has many letters. Any thread but the main one may
/// call it.
bool hasQuickLetters(const std::string& fullPath);

}  // namespace engine
