// Renders SVG drawings with the program rsvg-convert.
#pragma once

#include <filesystem>
#include <string>

#include "stage/draw/Picture.h"

namespace hc {

// Returns the rendered image of an SVG drawing. Both are kept in the files `kept`.svg and `kept`.png, so that an
// unchanged drawing isn't rendered again. Throws Error if rendering fails.
Picture RenderSvg(const std::string& svg, const std::filesystem::path& kept);

}  // namespace hc
