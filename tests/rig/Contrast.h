// Measures how well a text stands out from the widgets behind it.
#pragma once

namespace hc {

class Label;

// Returns the contrast ratio between a label's characters and their background: from 1, the same colour, to 21, black
// on white. Text is easy to read from 4.5, and large text from 3. Measures at each character, and returns the least
// ratio. Ignores 3D models, and returns 21 for characters with an outline.
float ContrastOf(const Label& label);

}  // namespace hc
