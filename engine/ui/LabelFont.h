#pragma once

#include <string>

namespace engine {

class Label;

/// Sets the label's font to the font file `font`. If there is no such file, uses the system font
/// of that name.
void setLabelFont(Label* label, const std::string& font, float size);

}  // namespace engine
