// Measures how well people can see what the widgets show, also if they see no colours.
#pragma once

namespace hc {

class Label;
class Sprite;

// Returns the contrast ratio between a label's characters and their background: from 1, the same colour, to 21, black
// on white. Text is easy to read from 4.5, and large text from 3. Measures at each character, and returns the least
// ratio. Ignores 3D models, and returns 21 for characters with an outline.
float ContrastOf(const Label& label);

// Returns the contrast ratio between a bar and its background, at the end up to which the bar is filled. Shapes are
// easy to see from 3.
float ContrastAtEndOf(const Sprite& bar);

// Returns how different two visible pictures are without their colours: the mean difference in brightness on a white
// background, from 0, the same picture, to 1, black and white.
float GreyDifference(const Sprite& a, const Sprite& b);

}  // namespace hc
