/*
 * Builds the players' models and writes them below the folder `art`. WriteFigures() collects the
 * hair, the bare parts and the garments as jobs, lets RunAll() do them, and then writes skins, net
 * and balls itself. Each job makes its own PlayerShapes, so the jobs share only constant input.
 * WriteBoneClips() works separately: it reads from the tables which clips are special, then makes
 * each clip for both bodies.
 */
#include "tools/dataforge/figures/FigureForge.h"

#include <algorithm>
#include <set>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "stage/draw/Picture.h"
#include "stage/figures/MeshFile.h"
#include "stage/figures/MeshTools.h"
#include "stage/render/Shapes.h"
#include "tools/dataforge/figures/BoneClips.h"
#include "tools/dataforge/figures/HeadShapes.h"
#include "tools/dataforge/figures/Jobs.h"
#include "tools/dataforge/figures/NetShape.h"
#include "tools/dataforge/figures/Wardrobe.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

// Collects the cells below the title "special_action", whose column is looked up in each table's
// first line. The title itself also gets into the set. Lines that are too short to have this
// column are skipped.
std::set<std::string> SpecialClips(const fs::path& tables) {
    std::set<std::string> clips;
    for (const char* table : {"PositionAction.txt", "RoleAction.txt"}) {
        const std::string text = ReadFile(tables / table).value();
        const auto lines = Split(text, "\r\n");
        const auto titles = Split(lines.front(), '\t');
        const auto column = static_cast<size_t>(std::ranges::find(titles, "special_action") - titles.begin());
        for (const std::string_view line : lines) {
            const auto cells = Split(line, '\t');
            if (column < cells.size()) clips.emplace(cells[column]);
        }
    }
    return clips;
}

constexpr int kSkinFigures = 3;

void WriteMesh(const fs::path& art, const std::string& path, const Mesh& mesh) {
    WriteFile(art / (path + ".mesh"), WriteMeshFile(mesh));
}

void WriteGarment(const Physique& physique, const Garment& garment, const fs::path& art) {
    const PlayerShapes shapes(physique);
    std::shared_ptr<Mesh> mesh = garment.sculpt(shapes);
    // A garment with a bone of its own is moved from the figure's space to that of the bone in the
    // stance, and loses its bone weights in Transformed(). So it can hang on the bone as a rigid
    // object. Other garments keep their weights and bend with the body.
    if (garment.bone) mesh = Transformed(*mesh, BoneMatrix(shapes.stance(), *garment.bone).Inverse());
    WriteMesh(art, MeshPath(physique, garment.name), *mesh);
}

void WriteBareParts(const Physique& physique, const fs::path& art) {
    const PlayerShapes shapes(physique);
    WriteMesh(art, MeshPath(physique, "Body"), *shapes.Skin());
    WriteMesh(art, MeshPath(physique, "Legs"), *shapes.Legs());
    WriteMesh(art, MeshPath(physique, "Head"), *heads::Head(shapes));
}

// Makes a ball of the same size as the match's.
std::shared_ptr<Mesh> MakeBall() {
    std::shared_ptr<Mesh> ball = shapes::Sphere();
    // The scale is the same on all axes, so the normals stay right.
    for (Vertex& vertex : ball->vertices) vertex.position *= 2 * 0.123f;
    return ball;
}

void WritePlainPicture(const fs::path& file, const Colour32& colour) {
    constexpr int kSize = 32;
    Picture picture = {kSize, kSize, {}};
    for (int i = 0; i < kSize * kSize; ++i) {
        // Pixels are stored as four bytes each, in the order red, green, blue, alpha.
        for (const uint8_t part : {colour.r, colour.g, colour.b, colour.a}) picture.pixels.push_back(part);
    }
    WriteFile(file, picture.ToPng());
}

void WriteSkins(const fs::path& art) {
    const std::string folder = "Object/Player/body/Materials/";
    WritePlainPicture(art / Format("{0}flat.png", folder), {128, 128, 255, 255});
    for (const auto& [tone, colour] : Tones()) {
        WritePlainPicture(art / Format("{0}{1}.png", folder, tone), colour);
        // The materials of a tone differ only in their file names, which end in 01 to 03, and
        // share one picture.
        for (int figure = 1; figure <= kSkinFigures; ++figure) {
            WriteFile(art / (folder + Format("Skin_{0}{1:D2}.material", tone, figure)),
                      FigureMaterial("Toon/Skin", folder + std::string(tone)));
        }
    }
}

}  // namespace

void WriteFigures(const fs::path& art) {
    Jobs jobs;
    for (const heads::HairStyle& style : heads::HairStyles()) {
        // The jobs refer to the elements of these lists and not to copies, so the lists must live
        // until RunAll() has finished.
        jobs.push_back([&] {
            // Hair is shaped on the first physique only. Its path doesn't name a physique, so
            // there is one file for all of them.
            const PlayerShapes figure(Physiques().front());
            WriteMesh(art, HairPath(style.name), *heads::Hair(figure, style));
            WriteMesh(art, HairPath(style.name) + kBelowCap, *heads::HairBelowCap(figure, style));
        });
    }
    for (const Physique& physique : Physiques()) {
        jobs.push_back([&] { WriteBareParts(physique, art); });
        for (const Garment& garment : Garments()) jobs.push_back([&] { WriteGarment(physique, garment, art); });
    }
    RunAll(jobs);
    WriteSkins(art);
    WriteMesh(art, "Court/Net", *MakeNet());
    WriteMesh(art, "Court/Ball", *MakeBall());
    // A simple ball for small round things, such as the links of a braid.
    WriteMesh(art, "Object/Fashion/Bead", *SimplifyMesh(*shapes::Sphere(), 0.03f));
}

void WriteBoneClips(const pose::ClipReader& reader, const fs::path& tables, const fs::path& art) {
    const std::set<std::string> special = SpecialClips(tables);
    for (const pose::Body* body : {&pose::Body::normal, &pose::Body::sturdy}) {
        // Otherwise clips that no longer exist would stay in the package.
        for (const char* kind : {"animation", "SpecialAction"}) fs::remove_all(art / ClipPath(*body, "", kind));
        // Must come after the folders are emptied, or the new clips would be deleted too.
        for (const pose::Clip& clip : reader.clips()) {
            // Depends on the body, as the same motion gives other bone positions for other
            // proportions. Both folders get the same bytes.
            const std::string bytes = MakeBoneClip(clip, *body).ToBytes();
            WriteFile(art / (ClipPath(*body, clip.name) + Clip::kExtension), bytes);
            if (!special.contains(clip.name)) continue;
            WriteFile(art / (ClipPath(*body, clip.name, "SpecialAction") + Clip::kExtension), bytes);
        }
    }
}

}  // namespace hc
