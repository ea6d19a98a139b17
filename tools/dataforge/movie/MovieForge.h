// The movie at the game's first start: the harbour comes out of the dark, a ball bounces along the quay, and turns into
// the O of the game's logo.
#pragma once

#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// Returns the movie as an Ogg Theora file.
std::string MakeStartMovie(const Picture& harbour, const Picture& ball, const Picture& logo);

}  // namespace hc
