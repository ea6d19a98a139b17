// People's body types, the garments that exist for each body type, and the paths of their meshes in the package.
// data/people/people.xml defines who wears which garments, and in what colours.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "tools/dataforge/figures/PlayerShapes.h"

namespace hc {

// The parts of the drawing data/people/clothes.svg. Each garment takes its texture from one of them.
enum class Cloth { Top, Lower, Shoes, Gear };

struct Garment {
    std::string_view name;
    Cloth cloth;
    std::function<std::shared_ptr<Mesh>(const PlayerShapes&)> sculpt;
    // The bone to which a rigid garment is attached. Its mesh is in the bone's space. Other garments are skinned.
    std::optional<pose::Bone> bone = {};
};

std::span<const Physique> Physiques();
std::span<const Garment> Garments();
// These throw MissingError for an unknown name.
const Physique& PhysiqueNamed(std::string_view name);
const Garment& GarmentNamed(std::string_view name);

// Returns the path of the mesh of a garment, or of "Body", "Legs" or "Head".
std::string MeshPath(const Physique& physique, std::string_view part);
std::string HairPath(std::string_view style);
constexpr const char* kBelowCap = "_below_cap";  // path suffix for the part of the hair that a cap leaves visible
// Returns the path of a clip. Each of the two skeletons has its own folder, with a subfolder for each `kind` of clip.
std::string ClipPath(const pose::Body& body, std::string_view clip, std::string_view kind = "animation");

// A colour of skin.
struct Tone {
    std::string_view name;
    Colour32 colour;
};
std::span<const Tone> Tones();
const Tone& ToneNamed(std::string_view name);

// Returns the text of a figure's material file.
std::string FigureMaterial(std::string_view shader, std::string_view texture);

}  // namespace hc
