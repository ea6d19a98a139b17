// Builds the scenery around the courts from boxes, pipes and balls. Each <prop> in data/props becomes one mesh,
// "Props/NAME", except for those in parts.xml, which are only parts of other props. The vertices contain colours and
// light, so a whole harbour takes only a few cheap draw calls.
#pragma once

#include <filesystem>
#include <memory>
#include <pugixml.hpp>
#include <vector>

#include "stage/draw/Mesh.h"

namespace hc {

// Returns the mesh of a prop. Its <use> elements refer to the props in `known`. Throws FormatError for an unknown
// element or prop.
std::shared_ptr<Mesh> BuildProp(pugi::xml_node prop, const std::vector<pugi::xml_node>& known);

// Builds the props of all XML files in the folder `source`. Throws FormatError if two props have the same name.
void WriteProps(const std::filesystem::path& source, const std::filesystem::path& art);

}  // namespace hc
