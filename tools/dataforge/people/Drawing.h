// Turns a drawing into a picture, by the program that the build uses for all others.
#pragma once

#include <filesystem>
#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// Both stay at `kept`, with their endings: a drawing that hasn't changed isn't drawn again. Throws Error.
Picture RenderSvg(const std::string& svg, const std::filesystem::path& kept);

}  // namespace hc
