// Encodes images as an Ogg Theora movie. The same images always give the same bytes.
#pragma once

#include <functional>
#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// All images must have the same size, with an even width and height. Throws Error if the encoder refuses them.
std::string EncodeTheora(int frames, int framesPerSecond, const std::function<Picture(int frame)>& pictureOf);

}  // namespace hc
