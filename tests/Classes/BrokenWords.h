#pragma once

#include <string>

#include "content/Script.h"
#include "engine/label/Label.h"

/// Returns the first word that `label` cannot show on one line, or an empty string. Words end at spaces, and
/// at the zero-width spaces of languages that are written without any. Changes the label's text.
inline std::string findBrokenWord(engine::Label* label) {
    const std::string text = label->getString();
    for (const std::string& word : content::splitWords(content::replaceAll(text, "\u200B", " "))) {
        label->setString(word);
        if (label->getStringNumLines() > 1)
            return word;
    }
    return {};
}
