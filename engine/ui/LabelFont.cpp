/*
 * Applies a font name and a size to a label.
 */
#include "engine/ui/LabelFont.h"

#include "engine/label/Label.h"

namespace engine {

void setLabelFont(Label* label, const std::string& font, float size) {
    label->setSystemFontName(font);
    label->setSystemFontSize(size);
}

}  // namespace engine
