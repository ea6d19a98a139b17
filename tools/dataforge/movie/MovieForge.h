// The movie at the game's first start: the harbour comes out of the dark, a ball bounces along the quay, and the game's
// name springs up where it lands.
#pragma once

#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// Returns the movie as an Ogg Theora file.
std::string MakeStartMovie(const Picture& harbour, const Picture& ball, const Picture& logo);

}  // namespace hc
