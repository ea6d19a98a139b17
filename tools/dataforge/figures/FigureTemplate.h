// Templates for objects with a skeleton and the meshes that hang on it.
#pragma once

#include <filesystem>
#include <pugixml.hpp>
#include <string>

#include "tools/dataforge/pose/Skeleton.h"

namespace hc {

class Mesh;

// The bones of a standing player, from this one on.
void AppendSkeleton(pugi::xml_node parent, const pose::Figure& standing, pose::Bone bone = pose::Bone::Root);

struct PartPaths {
    std::string mesh;
    std::string material;
};
// An object that shows a mesh. `isOnSkeleton` ties it to the bones beside it; others are worn later.
void AppendPart(pugi::xml_node parent, const std::string& name, const PartPaths& paths, const Mesh& mesh,
                bool isOnSkeleton);

void SaveTemplate(const pugi::xml_document& document, const std::filesystem::path& file);

}  // namespace hc
