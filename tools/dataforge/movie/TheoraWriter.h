// Makes an Ogg Theora file of pictures. The same pictures always give the same bytes.
#pragma once

#include <functional>
#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// The pictures are all of one size, with sides of even length. Throws Error when the encoder refuses them.
std::string EncodeTheora(int frames, int framesPerSecond, const std::function<Picture(int frame)>& pictureOf);

}  // namespace hc
