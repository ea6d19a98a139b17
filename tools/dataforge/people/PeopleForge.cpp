#include "tools/dataforge/people/PeopleForge.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "stage/draw/PackTextures.h"
#include "stage/figures/MeshFile.h"
#include "stage/figures/MeshTools.h"
#include "tools/dataforge/figures/FigureTemplate.h"
#include "tools/dataforge/figures/Jobs.h"
#include "tools/dataforge/people/Drawing.h"
#include "tools/dataforge/people/Look.h"
#include "tools/dataforge/people/Photo.h"

namespace hc {

namespace fs = std::filesystem;
using pose::Bone;

namespace {

// A part's rectangle in its drawing, in pixels.
struct SheetArea {
    const char* name;
    int left, top, width, height;

    Picture From(const Picture& sheet) const { return sheet.Part(left, top, width, height); }
};
constexpr SheetArea kFace = {"face", 0, 0, 512, 512};
constexpr SheetArea kHair = {"hair", 512, 0, 24, 96};
constexpr SheetArea kSkin = {"skin", 208, 104, 96, 96};  // a part of the face's drawing that shows only skin
// The parts of the clothes' drawing, indexed by Cloth.
constexpr SheetArea kCloths[] = {
    {"top", 0, 0, 768, 384}, {"lower", 0, 384, 384, 192}, {"shoes", 384, 384, 192, 144}, {"gear", 576, 384, 48, 48}};

const SheetArea& SheetAreaOf(const Garment& garment) {
    return kCloths[static_cast<size_t>(garment.cloth)];
}

// A mesh of the package, with its material for one person or item.
struct Part {
    std::string name;
    PartPaths paths;
    Subject subject;
    std::optional<Bone> bone = {};  // of a rigid part: the bone to which it is attached
};
using Parts = std::vector<Part>;

constexpr const char* kHairName = "Hair";

pugi::xml_node AppendRoot(pugi::xml_document& document, const std::string& name) {
    pugi::xml_node root = document.append_child("object");
    root.append_attribute("name") = name.c_str();
    return root;
}

std::vector<Subject> InPose(const Parts& parts, const pose::Figure& figure) {
    std::vector<Subject> subjects;
    for (const Part& part : parts) {
        const Mesh& mesh = *part.subject.mesh;
        subjects.push_back(part.subject);
        subjects.back().mesh = part.bone ? Transformed(mesh, BoneMatrix(figure, *part.bone)) : Posed(mesh, figure);
    }
    return subjects;
}

// Returns the part's mesh with bones. A rigid mesh is bound to the part's bone, so that it can be joined with skinned
// ones.
std::shared_ptr<const Mesh> SkinnedMeshOf(const Part& part, const pose::Figure& stance) {
    if (!part.bone) return part.subject.mesh;
    const Matrix4 place = BoneMatrix(stance, *part.bone);
    const std::shared_ptr<Mesh> mesh = Transformed(*part.subject.mesh, place);
    mesh->bones = {{std::string(BoneName(*part.bone)), place.Inverse()}};
    for (Vertex& vertex : mesh->vertices) vertex.weights[0] = 255;
    return mesh;
}

class Forge {
public:
    Forge(const PeopleFolders& folders, const pose::ClipReader& clips)
        : m_folders(folders)
        , m_clips(clips)
        , m_face(ReadFile(folders.source / "face.svg").value())
        , m_clothes(ReadFile(folders.source / "clothes.svg").value()) {}

    // Writes an XML template for each body type, with skeleton, skin and plain clothes. A player wears these if the
    // tables give him no others.
    void WriteBodies(const Look& plain) const {
        const Picture sheet = DrawClothes(plain);
        WriteMaterials(plain, sheet);
        for (const Physique& physique : Physiques()) {
            const std::string name = Format("body_{0}", physique.name);
            pugi::xml_document document;
            pugi::xml_node root = AppendRoot(document, name);
            root.append_child("ClipPlayer");
            AppendSkeleton(root, pose::PoseBody(pose::Pose(), *physique.body));
            const auto append = [&](const char* slot, const PartPaths& paths) {
                AppendPart(root, Format("{0}_{1}", physique.gender, std::string_view(slot)), paths,
                           *ReadMesh(paths.mesh), true);
            };
            for (const char* bare : {"Body", "Legs"})
                append(bare, {MeshPath(physique, bare), "Object/Player/body/Materials/Skin_Wheat01"});
            constexpr const char* kSlots[] = {"Upper", "Lower", "Shoes"};
            const Parts clothes = Clothes(plain, physique, sheet);
            for (size_t i = 0; i < std::size(kSlots); ++i) append(kSlots[i], clothes.at(i).paths);
            SaveTemplate(document, m_folders.art / Format("Object/Player/body/{0}.xml", name));
        }
    }

    void WritePerson(const Look& person) const {
        const Parts head = Head(person);
        WriteHead(person, head);
        const Picture sheet = DrawClothes(person);
        WriteMaterials(person, sheet);
        const Parts clothes = Clothes(person, person.physique(), sheet);
        for (const Part& part : clothes) WriteItem(Format("{0}_{1}", person.name(), part.name), {part});
        WritePortraits(person, Whole(person, head, clothes));
    }

    // Writes an outfit, which fits only its owner, or an item of the shop, which comes in every size.
    void WriteGoods(const Look& goods, bool isOwned) const {
        const Picture sheet = DrawClothes(goods);
        WriteMaterials(goods, sheet);
        for (const Physique& physique : Physiques()) {
            if (isOwned && &physique != &goods.physique()) continue;
            WriteItem(isOwned ? goods.name() : Format("{0}_{1}", goods.name(), physique.name),
                      Clothes(goods, physique, sheet));
        }
        WriteIcon(goods, Clothes(goods, goods.physique(), sheet));
    }

    // Writes a spectator: one mesh for standing and moving, and one for sitting still. Both have few triangles and
    // share one texture.
    void WriteSpectator(const Look& look) const {
        constexpr float kStandingError = 0.005f, kSeatedError = 0.012f;
        const std::string path = "Prefab/DynObject/Audience/" + look.name();
        const auto whole = JoinUnderOnePicture(look, path);
        const auto standing = SimplifyMesh(*whole, kStandingError);
        WriteFile(m_folders.art / (path + "_standing.mesh"), WriteMeshFile(*standing));
        const auto seated = SimplifyMesh(*Posed(*whole, FirstFrame(look, "sits")), kSeatedError);
        WriteFile(m_folders.art / (path + "_seated.mesh"), WriteMeshFile(*seated));

        const pose::Body& body = *look.physique().body;
        pugi::xml_document document;
        pugi::xml_node root = AppendRoot(document, look.name());
        pugi::xml_node player = root.append_child("ClipPlayer");
        player.append_attribute("clips") = ClipPath(body, look["pose"]).c_str();
        player.append_attribute("firstClip") = look["pose"].c_str();
        AppendSkeleton(root, pose::PoseBody(pose::Pose(), body));
        AppendPart(root, "Figure", {path + "_standing", path + "_look"}, *standing, true);
        root.last_child().child("MeshRenderer").append_attribute("castsShadows") = false;
        SaveTemplate(document, m_folders.art / (path + ".xml"));
    }

private:
    std::shared_ptr<const Mesh> ReadMesh(const std::string& path) const {
        const auto bytes = ReadFile(m_folders.art / (path + ".mesh"));
        if (!bytes) throw MissingError(Format("There is no mesh {0}.", path));
        return ReadMeshFile(*bytes);
    }

    // Returns the first frame of the clip that the attribute names.
    pose::Figure FirstFrame(const Look& look, const char* attribute) const {
        const pose::Clip* const clip = m_clips.Find(look[attribute]);
        if (!clip) throw MissingError(Format("There is no clip {0}.", look[attribute]));
        return pose::Motion(*clip, *look.physique().body).At(0);
    }

    Picture DrawClothes(const Look& look) const {
        return RenderSvg(look.FillIn(m_clothes), m_folders.drawings / (look.name() + "_clothes"));
    }

    // ---- parts

    Parts Head(const Look& look) const {
        const Picture sheet = RenderSvg(look.FillIn(m_face), m_folders.drawings / (look.name() + "_face"));
        const std::string folder = Format("Object/Player/head/head_{0}/", look.name());
        const std::string head = MeshPath(look.physique(), "Head"), hair = HairPath(look["hair"]);
        Parts parts = {{"Head", {head, folder + kFace.name}, {ReadMesh(head), kFace.From(sheet), true}}};
        if (look["hair"] != "none")
            parts.push_back({kHairName, {hair, folder + kHair.name}, {ReadMesh(hair), kHair.From(sheet)}});
        return parts;
    }

    static std::string MaterialPath(const Look& look, const Garment& garment) {
        return Format("Object/Fashion/Materials/{0}_{1}", look.name(), std::string_view(SheetAreaOf(garment).name));
    }

    Parts Clothes(const Look& look, const Physique& physique, const Picture& sheet) const {
        Parts parts;
        for (const Garment* garment : look.garments()) {
            const std::string mesh = MeshPath(physique, garment->name);
            parts.push_back({ToLower(garment->name),
                             {mesh, MaterialPath(look, *garment)},
                             {ReadMesh(mesh), SheetAreaOf(*garment).From(sheet)},
                             garment->bone});
        }
        return parts;
    }

    Parts Whole(const Look& look, const Parts& head, Parts parts) const {
        const bool hasTrousers = std::ranges::count(parts, "trousers", &Part::name) > 0;
        const Picture skin = kSkin.From(head.front().subject.picture);
        parts.insert(parts.end(), head.begin(), head.end());
        parts.push_back({"Body", {}, {ReadMesh(MeshPath(look.physique(), "Body")), skin, true}});
        if (!hasTrousers) parts.push_back({"Legs", {}, {ReadMesh(MeshPath(look.physique(), "Legs")), skin, true}});
        return parts;
    }

    std::shared_ptr<Mesh> JoinUnderOnePicture(const Look& look, const std::string& path) const {
        constexpr int kSize = 256;
        const PlayerShapes shapes(look.physique());
        std::vector<std::shared_ptr<const Mesh>> meshes;
        std::vector<std::shared_ptr<const Texture>> textures;
        for (const Part& part : Whole(look, Head(look), Clothes(look, look.physique(), DrawClothes(look)))) {
            const Picture& picture = part.subject.picture;
            auto texture = std::make_shared<Texture>(part.name, picture.width, picture.height);
            texture->EditPixels() = picture.pixels;
            textures.push_back(std::move(texture));
            meshes.push_back(SkinnedMeshOf(part, shapes.stance()));
        }
        const PackedTextures packed = PackTextures(path, textures, kSize);
        const Picture picture = {packed.texture->width, packed.texture->height, packed.texture->pixels()};
        WriteFile(m_folders.art / (path + "_look.png"), picture.ToPng());
        WriteFile(m_folders.art / (path + "_look.material"),
                  Format("<material shader=\"Toon/Skin\" _MainTex=\"{0}_look\" _Closed=\"1\"/>\n", path));
        return JoinMeshes(meshes, packed.places);
    }

    // ---- files

    void WriteMaterial(const std::string& path, const Picture& picture, bool isSkin) const {
        WriteFile(m_folders.art / (path + ".png"), picture.ToPng());
        WriteFile(m_folders.art / (path + ".material"), FigureMaterial(isSkin ? "Toon/Skin" : "Toon/Basic", path));
    }

    void WriteMaterials(const Look& look, const Picture& sheet) const {
        for (const Garment* garment : look.garments())
            WriteMaterial(MaterialPath(look, *garment), SheetAreaOf(*garment).From(sheet), false);
    }

    void WriteHead(const Look& person, const Parts& head) const {
        const std::string name = "head_" + person.name();
        pugi::xml_document document;
        const pugi::xml_node root = AppendRoot(document, name);
        for (const Part& part : head) {
            WriteMaterial(part.paths.material, part.subject.picture, part.subject.isSkin);
            // PlayerModel hides the hair under a hat, and finds it by a name such as "M_Hair". The smaller mesh
            // "HairBelowCap" is always shown. Without a hat, the whole hair covers it.
            const bool isHair = part.name == kHairName;
            const std::string partName = isHair ? Format("{0}_{1}", person.physique().gender, part.name) : part.name;
            AppendPart(root, partName, part.paths, *part.subject.mesh, false);
            if (!isHair) continue;
            const std::string rest = part.paths.mesh + kBelowCap;
            AppendPart(root, "HairBelowCap", {rest, part.paths.material}, *ReadMesh(rest), false);
        }
        SaveTemplate(document, m_folders.art / Format("Object/Player/head/{0}/{0}.xml", name));
    }

    // Writes an item's scene template, an XML file. The template's first mesh has the name of the item, because
    // PlayerModel looks for a mesh with that name to find out whether a player already wears the item.
    void WriteItem(const std::string& name, const Parts& parts) const {
        pugi::xml_document document;
        const pugi::xml_node root = AppendRoot(document, name);
        for (const Part& part : parts) {
            AppendPart(root, &part == &parts.front() ? name : Format("{0}_{1}", name, part.name), part.paths,
                       *part.subject.mesh, false);
        }
        SaveTemplate(document,
                     m_folders.art / Format("Object/Fashion/{0}/{1}.xml", parts.front().bone ? "Gear" : "Skin", name));
    }

    void WriteSprite(std::string_view atlas, const std::string& name, const Picture& picture) const {
        WriteFile(m_folders.sprites / Format("icon/{0}/{1}.png", atlas, name), picture.ToPng());
    }

    void WritePortraits(const Look& person, const Parts& parts) const {
        constexpr float kRound = 16, kUp = 3;
        const auto head = [](const pose::Figure& figure) { return BoneMatrix(figure, Bone::Head).Column(3); };
        const pose::Figure still = FirstFrame(person, "still");
        WriteSprite(
            person["atlas"], person.name(),
            TakePhoto(InPose(parts, still), {192, 192, head(still) + Vector3{0, 0.115f, 0}, 0.62f, kRound, kUp}));
        const pose::Figure posing = FirstFrame(person, "pose");
        const Picture bust =
            TakePhoto(InPose(parts, posing), {320, 400, head(posing) - Vector3{0, 0.1f, 0}, 1.1f, kRound, kUp});
        // The portraits for the loading screen are separate files and not in an atlas, because a match needs only six
        // of them. The guides' speech bubbles show the roles' portraits, too, but as sprites of the atlas "bust".
        WriteFile(m_folders.art / Format("Atlas/release_icon/iconPortrait/{0}.png", person.name()), bust.ToPng());
        if (person["atlas"] == "role") WriteSprite("bust", person.name(), bust);
    }

    void WriteIcon(const Look& goods, Parts parts) const {
        constexpr int kSize = 128;
        // An outfit's icon leaves out the shoes. They are so far below the other clothes that everything would be drawn
        // smaller.
        if (parts.size() > 2) parts.resize(2);
        const std::optional<Bone> bone = parts.front().bone;
        const bool isShoes = goods.garments().front()->cloth == Cloth::Shoes;
        const float round = bone == Bone::Spine2 ? 160 : isShoes ? 50 : bone == Bone::Head ? 30 : 12;
        // Accessories for the head or an arm are shown on a plain head or body, because a band, for example, is
        // recognised only by where it is worn.
        const Picture dummy = {1, 1, {226, 212, 188, 255}};
        if (bone == Bone::Head) parts.push_back({"", {}, {ReadMesh(MeshPath(goods.physique(), "Head")), dummy}});
        const pose::Figure still = FirstFrame(goods, "still");
        Framing framing = FramingAround(InPose(parts, still), kSize, round, 8);
        const bool isOnLimb = bone && bone != Bone::Head && bone != Bone::Spine2;
        if (isOnLimb) {
            parts.push_back({"", {}, {ReadMesh(MeshPath(goods.physique(), "Body")), dummy}});
            framing.metres *= 1.9f;
        }
        Picture icon = TakePhoto(InPose(parts, still), framing);
        if (isOnLimb) FadeAround(icon);
        WriteSprite("iconFashion", goods.name(), icon);
    }

    // Makes an image fade out towards its edges, so that a limb doesn't end abruptly there.
    static void FadeAround(Picture& picture) {
        constexpr float kWidth = 0.25f;
        const Vector2 half = {static_cast<float>(picture.width) / 2, static_cast<float>(picture.height) / 2};
        for (int i = 0; i < picture.width * picture.height; ++i) {
            const Vector2 place = {static_cast<float>(i % picture.width), static_cast<float>(i / picture.width)};
            uint8_t& alpha = picture.pixels[4 * static_cast<size_t>(i) + 3];
            alpha = static_cast<uint8_t>(alpha * Clamp01((1 - Distance(place, half) / half.x) / kWidth));
        }
    }

    const PeopleFolders& m_folders;
    const pose::ClipReader& m_clips;
    const std::string m_face, m_clothes;
};

}  // namespace

void WritePeople(const PeopleFolders& folders, const pose::ClipReader& clips) {
    pugi::xml_document document;
    if (const auto result = document.load_file((folders.source / "people.xml").c_str()); !result) {
        throw FormatError(Format("people.xml can't be read: {0}", std::string_view(result.description())));
    }
    fs::remove_all(folders.sprites);
    const Forge forge(folders, clips);
    const auto all = [&](const char* path) { return document.select_nodes(path); };
    Jobs jobs = {[&] { forge.WriteBodies(Look(document.select_node("//plain").node())); }};
    for (const auto& found : all("//person"))
        jobs.push_back([&forge, found] { forge.WritePerson(Look(found.node())); });
    for (const auto& found : all("//outfit"))
        jobs.push_back([&forge, found] { forge.WriteGoods(Look(found.node()), true); });
    for (const auto& found : all("//item"))
        jobs.push_back([&forge, found] { forge.WriteGoods(Look(found.node()), false); });
    for (const auto& found : all("//spectator"))
        jobs.push_back([&forge, found] { forge.WriteSpectator(Look(found.node())); });
    RunAll(jobs);
}

}  // namespace hc
