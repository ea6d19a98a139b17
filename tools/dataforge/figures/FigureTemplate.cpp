/*
 * Builds a figure's template as an XML tree in memory, then writes it to a file. AppendSkeleton
 * nests one object per bone inside the object of its parent bone, and AppendPart adds a mesh whose
 * renderer refers to those objects by path. SaveTemplate comes last, since it writes the document
 * as it stands at that moment.
 */
#include "tools/dataforge/figures/FigureTemplate.h"

#include <sstream>

#include "base/Files.h"
#include "stage/draw/Mesh.h"
#include "stage/maths/TypeTexts.h"
#include "tools/dataforge/figures/BoneClips.h"

namespace hc {

using pose::Bone;

void AppendPart(pugi::xml_node parent, const std::string& name, const PartPaths& paths, const Mesh& mesh,
                bool isOnSkeleton) {
    pugi::xml_node object = parent.append_child("object");
    object.append_attribute("name") = name.c_str();
    pugi::xml_node renderer = object.append_child("MeshRenderer");
    renderer.append_attribute("mesh") = paths.mesh.c_str();
    renderer.append_attribute("material") = paths.material.c_str();
    if (!isOnSkeleton) return;
    std::string bones;
    // The paths keep the order of mesh.bones, because vertices refer to their bones by index. Each
    // path starts at the part's own object, so "../" leads to the parent that it shares with the
    // skeleton. Two bones give "../A;../B".
    for (const Mesh::Bone& bone : mesh.bones) {
        for (size_t i = 0; i < pose::BONES; ++i) {
            const auto known = static_cast<Bone>(i);
            if (BoneName(known) == bone.name) bones += (bones.empty() ? "../" : ";../") + BonePath(known);
        }
    }
    renderer.append_attribute("bones") = bones.c_str();
}

void AppendSkeleton(pugi::xml_node parent, const pose::Figure& standing, Bone bone) {
    pugi::xml_node object = parent.append_child("object");
    object.append_attribute("name") = std::string(BoneName(bone)).c_str();
    const LocalTransform place = LocalTransformOf(standing, bone);
    object.append_attribute("position") = TypeText<Vector3>::Write(place.position).c_str();
    object.append_attribute("rotation") = TypeText<Vector3>::Write(place.rotation.eulerAngles()).c_str();
    // Colliders that keep long hair out of the head and the neck.
    if (bone == Bone::HeadNub || bone == Bone::Neck) {
        pugi::xml_node collider = object.append_child("SpringBoneCollider");
        collider.append_attribute("radius") = bone == Bone::Neck ? "0.09" : "0.15";
        collider.append_attribute("offset") = bone == Bone::Neck ? "0 -0.03 0" : "0 -0.06 0";
    }
    // Each child goes into the object just made, which fits its local position and rotation. Bone
    // 0 is never written as a child.
    for (size_t i = 1; i < pose::BONES; ++i) {
        if (BoneParent(static_cast<Bone>(i)) == bone) AppendSkeleton(object, standing, static_cast<Bone>(i));
    }
}

void SaveTemplate(const pugi::xml_document& document, const std::filesystem::path& file) {
    std::ostringstream text;
    document.save(text, "    ", pugi::format_default | pugi::format_no_declaration);
    WriteFile(file, text.str());
}

}  // namespace hc
