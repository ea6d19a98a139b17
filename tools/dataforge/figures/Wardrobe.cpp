/*
 * Holds the fixed tables of body types, garments and skin tones, and builds the package paths and
 * material text that go with them. The lookups by name go through one shared search over these
 * tables, and throw when nothing matches. A body type's name also becomes part of its mesh folder,
 * so renaming a row moves its meshes as well as changing its key. The path and material functions
 * only format text and don't check that a part, clip or texture exists.
 */
#include "tools/dataforge/figures/Wardrobe.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "tools/dataforge/figures/HeadShapes.h"

namespace hc {

using pose::Body;
using pose::Bone;

namespace {

// Searches linearly for an exact match, so case counts, and the first of two equal names would
// win. The result refers to the table's own element, so `all` must view storage that outlives the
// call, as the static tables here do.
template <class T>
const T& Named(std::span<const T> all, std::string_view name, const char* what) {
    const auto found = std::ranges::find(all, name, &T::name);
    if (found == all.end()) throw MissingError(Format("There is no {0} \"{1}\".", what, name));
    // For example, an unknown garment "Hat" gives: There is no garment "Hat".
    return *found;
}

}  // namespace

std::span<const Physique> Physiques() {
    // Static, because the returned span only points at the rows. Fields that a row leaves out keep
    // the defaults of Physique, so "slim" is the baseline with every factor at 1.
    static const Physique physiques[] = {
        {.name = "slim"},
        {.name = "strong", .limbs = 1.17f, .chest = 1.1f, .waist = 1.02f, .hips = 1.03f, .width = 1.04f, .jaw = 1.07f},
        {.name = "broad",
         .body = &Body::sturdy,
         .limbs = 1.36f,
         .chest = 1.26f,
         .waist = 1.22f,
         .hips = 1.17f,
         .width = 1.18f,
         .jaw = 1.15f},
        {.name = "round",
         .body = &Body::sturdy,
         .limbs = 1.32f,
         .chest = 1.24f,
         .waist = 1.5f,
         .hips = 1.32f,
         .width = 1.2f,
         .jaw = 1.22f,
         .belly = 0.16f},
        {.name = "woman",
         .gender = 'G',
         .limbs = 0.9f,
         .chest = 0.88f,
         .waist = 0.84f,
         .hips = 1.04f,
         .width = 0.93f,
         .jaw = 0.92f,
         .bust = 0.058f},
    };
    return physiques;
}

std::span<const Garment> Garments() {
    // `sculpt` takes both members of PlayerShapes and free functions, since std::function calls
    // either with the shapes as its argument. A row without a bone leaves `bone` empty, which
    // marks the garment as skinned.
    static const Garment garments[] = {
        {"Jersey", Cloth::Top, &PlayerShapes::Jersey},
        {"Shirt", Cloth::Top, &PlayerShapes::Shirt},
        {"Shorts", Cloth::Lower, &PlayerShapes::Shorts},
        {"Trousers", Cloth::Lower, &PlayerShapes::Trousers},
        {"Shoes", Cloth::Shoes, &PlayerShapes::Shoes},
        {"Sleeve", Cloth::Gear, &PlayerShapes::ArmSleeve},
        {"Necklace", Cloth::Gear, &PlayerShapes::Necklace},
        {"Scarf", Cloth::Gear, &PlayerShapes::Scarf},
        {"Wristband", Cloth::Gear, &PlayerShapes::Wristband, Bone::RForearm},
        {"ElbowPad", Cloth::Gear, &PlayerShapes::ElbowPad, Bone::RForearm},
        {"Armband", Cloth::Gear, &PlayerShapes::Armband, Bone::LUpperArm},
        {"Kitbag", Cloth::Gear, &PlayerShapes::Kitbag, Bone::Spine2},
        {"Headband", Cloth::Gear, heads::Headband, Bone::Head},
        {"Cap", Cloth::Gear, heads::Cap, Bone::Head},
        {"Beanie", Cloth::Gear, heads::Beanie, Bone::Head},
        {"Goggles", Cloth::Gear, heads::Goggles, Bone::Head},
    };
    return garments;
}

std::span<const Tone> Tones() {
    static const Tone tones[] = {{"American", {226, 160, 118, 255}},
                                 {"Europeans", {252, 204, 172, 255}},
                                 {"Asians", {246, 198, 150, 255}},
                                 {"Wheat", {198, 134, 88, 255}},
                                 {"Africanblack", {146, 92, 62, 255}}};
    return tones;
}

const Physique& PhysiqueNamed(std::string_view name) {
    return Named(Physiques(), name, "build");
}

const Garment& GarmentNamed(std::string_view name) {
    return Named(Garments(), name, "garment");
}

const Tone& ToneNamed(std::string_view name) {
    return Named(Tones(), name, "skin");
}

// For example, "slim" and "Jersey" give Object/Player/body/body_slim/Jersey.
std::string MeshPath(const Physique& physique, std::string_view part) {
    return Format("Object/Player/body/body_{0}/{1}", physique.name, part);
}

std::string HairPath(std::string_view style) {
    return Format("Object/Player/head/hair/{0}", style);
}

// Compares addresses, not contents: a copy of Body::sturdy would get the other folder. In the
// path, `kind` comes before `clip`, the reverse of the parameters.
std::string ClipPath(const Body& body, std::string_view clip, std::string_view kind) {
    return Format("Object/Player/{0}/{1}/{2}", &body == &Body::sturdy ? "tongyong-nan" : "tongyong-nv", kind, clip);
}

// Both arguments go into quoted attributes as they are, so they mustn't contain double quotes. The
// bump map and outline are the same for every figure.
std::string FigureMaterial(std::string_view shader, std::string_view texture) {
    return Format(
        "<material shader=\"{0}\" _MainTex=\"{1}\" _BumpMap=\"Object/Player/body/Materials/flat\" "
        "_Outline=\"0.1 0.08 0.13 0.0055\"/>\n",
        shader, texture);
}

}  // namespace hc
