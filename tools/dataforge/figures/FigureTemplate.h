// Writes templates of figures: a skeleton, and the meshes that it moves.
#pragma once

#include <filesystem>
#include <pugixml.hpp>
#include <string>

#include "tools/dataforge/pose/Skeleton.h"

namespace hc {

class Mesh;

// Appends the objects of a bone and of all bones below it, in the pose of `standing`.
void AppendSkeleton(pugi::xml_node parent, const pose::Figure& standing, pose::Bone bone = pose::Bone::Root);

struct PartPaths {
    std::string mesh;
    std::string material;
};
// Appends an object that shows a mesh. `isOnSkeleton` binds the mesh to the skeleton in the same template. Otherwise it
// is bound when a figure wears it.
void AppendPart(pugi::xml_node parent, const std::string& name, const PartPaths& paths, const Mesh& mesh,
                bool isOnSkeleton);

void SaveTemplate(const pugi::xml_document& document, const std::filesystem::path& file);

}  // namespace hc
