// Builds what stands around the courts out of boxes, pipes and balls. Each <prop> of data/props becomes one mesh,
// "Props/NAME", with its colours and light in the vertices: a whole harbour is a few cheap calls.
#pragma once

#include <filesystem>
#include <memory>
#include <pugixml.hpp>
#include <vector>

#include "stage/draw/Mesh.h"

namespace hc {

// `known` are those that it may use. Throws FormatError for an unknown word.
std::shared_ptr<Mesh> BuildProp(pugi::xml_node prop, const std::vector<pugi::xml_node>& known);

void WriteProps(const std::filesystem::path& source, const std::filesystem::path& art);

}  // namespace hc
