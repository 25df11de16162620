#pragma once

#include <string>

namespace engine {

/// Tries a file that has come from a server and may be a font. Returns false if it is one that needs more
/// than a second of processor time for a single letter, or a tenth of a second for each, which no honest font
/// does on any phone. Blocks for some seconds if the font has many letters. Any thread but the main one may
/// call it.
bool hasQuickLetters(const std::string& fullPath);

}  // namespace engine
