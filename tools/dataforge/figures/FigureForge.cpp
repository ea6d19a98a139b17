#include "tools/dataforge/figures/FigureForge.h"

#include <pugixml.hpp>
#include <sstream>

#include "base/Files.h"
#include "base/Format.h"
#include "stage/draw/Picture.h"
#include "stage/figures/MeshFile.h"
#include "stage/maths/TypeTexts.h"
#include "tools/dataforge/figures/BoneClips.h"
#include "tools/dataforge/figures/NetShape.h"
#include "tools/dataforge/figures/PlayerShapes.h"

namespace hc {

namespace fs = std::filesystem;
using pose::Bone;

namespace {

struct Person {
    std::string_view name;  // of body and head: "body_slim", "head_slim"
    char gender;            // as the names of body parts begin
    std::string_view skin;
    Build build;
    HairStyle hair;
};
const Person kPeople[] = {
    {"slim", 'M', "Skin_Europeans01", {}, HairStyle::Short},
    {"broad", 'M', "Skin_Wheat02", {&pose::Body::sturdy, 1.2f, 1.14f, 1.22f, 1.12f, 1.12f}, HairStyle::Curls},
    {"woman", 'G', "Skin_Asians03", {&pose::Body::normal, 0.88f, 0.9f, 0.86f, 1.02f, 0.9f}, HairStyle::Tied},
};

// The skins that a body can have: a tone, and a number for the build.
struct Tone {
    std::string_view name;
    Colour32 colour;
};
const Tone kTones[] = {{"American", {214, 150, 112, 255}},
                       {"Europeans", {242, 190, 156, 255}},
                       {"Asians", {238, 188, 144, 255}},
                       {"Wheat", {186, 122, 82, 255}},
                       {"Africanblack", {122, 76, 52, 255}}};
constexpr int kSkinFigures = 3;

// An object that shows one mesh on a skeleton.
void AppendPart(pugi::xml_node parent, const std::string& name, const std::string& mesh, const std::string& material,
                const Mesh& made, bool isOnSkeleton) {
    pugi::xml_node object = parent.append_child("object");
    object.append_attribute("name") = name.c_str();
    pugi::xml_node renderer = object.append_child("MeshRenderer");
    renderer.append_attribute("mesh") = mesh.c_str();
    renderer.append_attribute("material") = material.c_str();
    if (!isOnSkeleton) return;
    std::string bones;
    for (const Mesh::Bone& bone : made.bones) {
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
    const LocalPlace place = LocalPlaceOf(standing, bone);
    object.append_attribute("position") = TypeText<Vector3>::Write(place.position).c_str();
    object.append_attribute("rotation") = TypeText<Vector3>::Write(place.rotation.eulerAngles()).c_str();
    // What long hair stays out of.
    if (bone == Bone::HeadNub || bone == Bone::Neck) {
        pugi::xml_node collider = object.append_child("SpringBoneCollider");
        collider.append_attribute("radius") = bone == Bone::Neck ? "0.09" : "0.15";
        collider.append_attribute("offset") = bone == Bone::Neck ? "0 -0.03 0" : "0 -0.06 0";
    }
    for (size_t i = 1; i < pose::BONES; ++i) {
        if (BoneParent(static_cast<Bone>(i)) == bone) AppendSkeleton(object, standing, static_cast<Bone>(i));
    }
}

void Save(const pugi::xml_document& document, const fs::path& file) {
    std::ostringstream text;
    document.save(text, "    ", pugi::format_default | pugi::format_no_declaration);
    WriteFile(file, text.str());
}

void WriteBody(const Person& person, const fs::path& art) {
    const std::string name = Format("body_{0}", person.name);
    const std::string folder = "Object/Player/body/" + name + "/";
    const PlayerShapes shapes(person.build);

    pugi::xml_document document;
    pugi::xml_node root = document.append_child("object");
    root.append_attribute("name") = name.c_str();
    root.append_child("ClipPlayer");
    AppendSkeleton(root, pose::PoseBody(pose::Pose(), *person.build.body), Bone::Root);

    struct Part {
        std::string_view name;
        std::shared_ptr<Mesh> mesh;
        std::string material;
        bool isWorn;  // from the beginning
    };
    const Part parts[] = {
        {"Body", shapes.Skin(), Format("Object/Player/body/Materials/{0}", person.skin), true},
        {"Upper", shapes.Jersey(), "Object/Fashion/Materials/home_jersey", true},
        {"Lower", shapes.Shorts(), "Object/Fashion/Materials/home_shorts", true},
        {"Shoes", shapes.Shoes(), "Object/Fashion/Materials/home_shoes", true},
        {"Shirt", shapes.Shirt(), "", false},
        {"Trousers", shapes.Trousers(), "", false},
    };
    for (const Part& part : parts) {
        const std::string mesh = folder + std::string(part.name);
        WriteFile(art / (mesh + ".mesh"), WriteMeshFile(*part.mesh));
        if (part.isWorn)
            AppendPart(root, Format("{0}_{1}", person.gender, part.name), mesh, part.material, *part.mesh, true);
    }
    Save(document, art / ("Object/Player/body/" + name + ".xml"));
}

void WriteHead(const Person& person, const fs::path& art) {
    const std::string name = Format("head_{0}", person.name);
    const std::string folder = "Object/Player/head/" + name + "/";
    const PlayerShapes shapes(person.build);
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("object");
    root.append_attribute("name") = name.c_str();
    const std::shared_ptr<Mesh> head = shapes.Head(), hair = shapes.Hair(person.hair);
    WriteFile(art / (folder + "Head.mesh"), WriteMeshFile(*head));
    WriteFile(art / (folder + "Hair.mesh"), WriteMeshFile(*hair));
    AppendPart(root, "Head", folder + "Head", folder + "face", *head, false);
    AppendPart(root, "Hair", folder + "Hair", folder + "hair", *hair, false);
    Save(document, art / (folder + name + ".xml"));
}

void WritePlainPicture(const fs::path& file, const Colour32& colour) {
    constexpr int kSize = 4;
    Picture picture = {kSize, kSize, {}};
    for (int i = 0; i < kSize * kSize; ++i) {
        for (const uint8_t part : {colour.r, colour.g, colour.b, colour.a}) picture.pixels.push_back(part);
    }
    WriteFile(file, picture.ToPng());
}

void WriteSkins(const fs::path& art) {
    const std::string folder = "Object/Player/body/Materials/";
    WritePlainPicture(art / (folder + "flat.png"), {128, 128, 255, 255});
    for (const auto& [tone, colour] : kTones) {
        WritePlainPicture(art / Format("{0}{1}.png", folder, tone), colour);
        for (int figure = 1; figure <= kSkinFigures; ++figure) {
            WriteFile(
                art / (folder + Format("Skin_{0}{1:D2}.material", tone, figure)),
                Format("<material shader=\"Toon/Skin\" _MainTex=\"{0}{1}\" _BumpMap=\"{0}flat\"/>\n", folder, tone));
        }
    }
}

}  // namespace

void WriteFigures(const fs::path& art) {
    for (const Person& person : kPeople) {
        WriteBody(person, art);
        WriteHead(person, art);
    }
    WriteSkins(art);
    WriteFile(art / "Court/Net.mesh", WriteMeshFile(*MakeNet()));
}

void WriteBoneClips(const pose::ClipReader& reader, const fs::path& art) {
    const std::pair<const char*, const pose::Body*> kinds[] = {{"tongyong-nv", &pose::Body::normal},
                                                               {"tongyong-nan", &pose::Body::sturdy}};
    for (const auto& [folder, body] : kinds) {
        for (const pose::Clip& clip : reader.clips()) {
            WriteFile(art / Format("Object/Player/{0}/animation/{1}{2}", folder, clip.name, Clip::kEnding),
                      MakeBoneClip(clip, *body).ToBytes());
        }
    }
}

}  // namespace hc
