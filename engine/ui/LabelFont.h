#pragma once

#include <string>

namespace engine {

class Label;

/// Draws the label with the font file `font`, or with the system's font of that name where there is no such
/// file.
void setLabelFont(Label* label, const std::string& font, float size);

}  // namespace engine
