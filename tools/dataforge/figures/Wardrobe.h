// The builds that people come in and the garments that exist for each, with the paths of their meshes in the package.
// Who has which, and in what colours, is content: data/people/people.xml.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "tools/dataforge/figures/PlayerShapes.h"

namespace hc {

// The parts of data/people/clothes.svg.
enum class Cloth { Top, Lower, Shoes, Gear };

struct Garment {
    std::string_view name;
    Cloth cloth;
    std::function<std::shared_ptr<Mesh>(const PlayerShapes&)> sculpt;
    // What is rigid hangs on this bone, and its mesh is in the bone's space.
    std::optional<pose::Bone> bone = {};
};

std::span<const Physique> Physiques();
std::span<const Garment> Garments();
// These throw MissingError for an unknown name.
const Physique& PhysiqueNamed(std::string_view name);
const Garment& GarmentNamed(std::string_view name);

// Of a garment, or of "Body", "Legs" and "Head".
std::string MeshPath(const Physique& physique, std::string_view part);
std::string HairPath(std::string_view style);
constexpr const char* kBelowCap = "_below_cap";  // after that path: what a cap leaves of it
// The clips of both skeletons have folders of their own.
std::string ClipPath(const pose::Body& body, std::string_view clip, std::string_view kind = "animation");

// The skins that a body can have.
struct Tone {
    std::string_view name;
    Colour32 colour;
};
std::span<const Tone> Tones();
const Tone& ToneNamed(std::string_view name);

// The text of a figure's material.
std::string FigureMaterial(std::string_view shader, std::string_view texture);

}  // namespace hc
