#pragma once

struct hb_face_t;

namespace engine {

/// Returns true if every letter of a TrueType or OpenType font consists of a reasonable number of parts. A
/// part can be a letter itself, so that some hundred bytes can describe one that takes hours to draw. Returns
/// false if the file is no such font.
bool hasReasonableLetters(hb_face_t* font);

}  // namespace engine
