#pragma once

#include <string>

namespace engine {

class Label;

/// Sets the label's font to the font file `font`, or to the system font of that name. The device's other
/// fonts serve the characters that it lacks.
void setLabelFont(Label* label, const std::string& font, float size);

}  // namespace engine
