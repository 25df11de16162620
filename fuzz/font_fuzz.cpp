// Counts the parts of the letters in damaged TrueType fonts.

#include "engine/label/LetterParts.h"
#include "engine/label/Typeface.h"

using namespace engine;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t length) {
    hasReasonableLetters(makeFontFile({bytes, bytes + length})->content.get());
    return 0;
}
