#include "tools/dataforge/figures/FigureForge.h"

#include "base/Files.h"
#include "base/Format.h"
#include "stage/draw/Picture.h"
#include "stage/figures/MeshFile.h"
#include "stage/render/Shapes.h"
#include "tools/dataforge/figures/BoneClips.h"
#include "tools/dataforge/figures/FigureTemplate.h"
#include "tools/dataforge/figures/NetShape.h"
#include "tools/dataforge/figures/PlayerShapes.h"

namespace hc {

namespace fs = std::filesystem;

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

// The clips of both builds have folders of their own.
std::string PathOfClip(const pose::Body& body, std::string_view clip) {
    const char* const folder = &body == &pose::Body::sturdy ? "tongyong-nan" : "tongyong-nv";
    return Format("Object/Player/{0}/animation/{1}", folder, clip);
}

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

void WriteBody(const Person& person, const fs::path& art) {
    const std::string name = Format("body_{0}", person.name);
    const std::string folder = "Object/Player/body/" + name + "/";
    const PlayerShapes shapes(person.build);

    pugi::xml_document document;
    pugi::xml_node root = document.append_child("object");
    root.append_attribute("name") = name.c_str();
    root.append_child("ClipPlayer");
    AppendSkeleton(root, pose::PoseBody(pose::Pose(), *person.build.body));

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
            AppendPart(root, Format("{0}_{1}", person.gender, part.name), {mesh, part.material}, *part.mesh, true);
    }
    SaveTemplate(document, art / ("Object/Player/body/" + name + ".xml"));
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
    AppendPart(root, "Head", {folder + "Head", folder + "face"}, *head, false);
    AppendPart(root, "Hair", {folder + "Hair", folder + "hair"}, *hair, false);
    SaveTemplate(document, art / (folder + name + ".xml"));
}

// Those who watch: fewer triangles, and all in one template.
struct Spectator {
    size_t person;
    std::string_view shirt;
    std::string_view clip;
};
const Spectator kSpectators[] = {{0, "fan_1", "Winpos1"},  {2, "fan_2", "Winpos2"}, {1, "fan_3", "posTeam1"},
                                 {2, "fan_1", "posTeam3"}, {0, "fan_3", "stand"},   {1, "fan_2", "Winpos2"}};

struct SpectatorPart {
    std::string_view name;
    std::shared_ptr<Mesh> mesh;
    std::string material;  // empty for the shirt: each has their own
};

const std::string kAudienceFolder = "Prefab/DynObject/Audience/";

std::string AudienceMesh(const Person& person, std::string_view part) {
    return Format("{0}{1}/{2}", kAudienceFolder, person.name, part);
}

std::vector<SpectatorPart> MakeSpectatorParts(const Person& person) {
    Build build = person.build;
    build.coarseness = 1.7f;
    const PlayerShapes shapes(build);
    const std::string head = Format("Object/Player/head/head_{0}/", person.name);
    return {{"Body", shapes.Skin(), Format("Object/Player/body/Materials/{0}", person.skin)},
            {"Shirt", shapes.Shirt(), ""},
            {"Trousers", shapes.Trousers(), "Object/Fashion/Materials/fan_jeans"},
            {"Shoes", shapes.Shoes(), "Object/Fashion/Materials/home_shoes"},
            {"Head", shapes.Head(), head + "face"},
            {"Hair", shapes.Hair(person.hair), head + "hair"}};
}

void WriteSpectator(const std::string& name, const Spectator& spectator, const std::vector<SpectatorPart>& parts,
                    const fs::path& art) {
    const Person& person = kPeople[spectator.person];
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("object");
    root.append_attribute("name") = name.c_str();
    pugi::xml_node player = root.append_child("ClipPlayer");
    player.append_attribute("clips") = PathOfClip(*person.build.body, spectator.clip).c_str();
    player.append_attribute("firstClip") = std::string(spectator.clip).c_str();
    AppendSkeleton(root, pose::PoseBody(pose::Pose(), *person.build.body));
    for (const SpectatorPart& part : parts) {
        const std::string shirt = Format("Object/Fashion/Materials/{0}", spectator.shirt);
        AppendPart(root, std::string(part.name),
                   {AudienceMesh(person, part.name), part.material.empty() ? shirt : part.material}, *part.mesh, true);
    }
    SaveTemplate(document, art / (kAudienceFolder + name + ".xml"));
}

void WriteAudience(const fs::path& art) {
    std::vector<std::vector<SpectatorPart>> parts;
    for (const Person& person : kPeople) {
        for (const SpectatorPart& part : parts.emplace_back(MakeSpectatorParts(person))) {
            WriteFile(art / (AudienceMesh(person, part.name) + ".mesh"), WriteMeshFile(*part.mesh));
        }
    }
    int id = 0;
    for (const Spectator& spectator : kSpectators) {
        WriteSpectator(Format("{0}", ++id), spectator, parts[spectator.person], art);
    }
}

// As large as the match's ball.
std::shared_ptr<Mesh> MakeBall() {
    std::shared_ptr<Mesh> ball = shapes::Sphere();
    for (Vertex& vertex : ball->vertices) vertex.position *= 2 * 0.123f;
    return ball;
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
    WriteAudience(art);
    WriteFile(art / "Court/Net.mesh", WriteMeshFile(*MakeNet()));
    WriteFile(art / "Court/Ball.mesh", WriteMeshFile(*MakeBall()));
}

void WriteBoneClips(const pose::ClipReader& reader, const fs::path& art) {
    for (const pose::Body* body : {&pose::Body::normal, &pose::Body::sturdy}) {
        for (const pose::Clip& clip : reader.clips()) {
            const std::string path = PathOfClip(*body, clip.name);
            WriteFile(art / (path + Clip::kEnding), MakeBoneClip(clip, *body).ToBytes());
        }
    }
}

}  // namespace hc
