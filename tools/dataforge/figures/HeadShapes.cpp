/*
 * Sculpts heads, hair and headgear as distance fields, which are negative inside a shape, and
 * turns them into meshes that follow the head bone alone. Small builders such as Skull, Lock,
 * Spike and Scalp are combined into hair styles, and Slice cuts hats from enlarged skulls.
 * Everything is measured from the head bone, before enlargement by kScale. The public functions
 * pass their fields to Make, which moves and scales them to the figure's head. Hair and hats
 * depend on each other only through distances from the skull and heights on the hat axis, so a
 * change to one can make it poke through the other.
 */
#include "tools/dataforge/figures/HeadShapes.h"

#include <cmath>

namespace hc::heads {

using namespace sculpt;

namespace {

// Heads are a little large, so that faces can be read from afar.
constexpr float kScale = 1.1f;
// The skull is an ellipsoid.
constexpr Vector3 kMiddle = {0, 0.145f, -0.004f};
// Half the skull's width, height and depth. Hair and hats are given as distances beyond these
// radii, so they follow when the skull changes.
constexpr Vector3 kRadii = {0.124f, 0.13f, 0.134f};

struct HeadPiece {
    Field body;
    size_t triangles;
    UvMap uvMap;
};

// Wraps each part so that it can be sampled in the figure's space. Only the bone's position is
// used, not its rotation, so the head's axes are those of the figure.
std::shared_ptr<Mesh> Make(const PlayerShapes& figure, const std::vector<HeadPiece>& parts) {
    const Vector3 bone = BoneMatrix(figure.stance(), pose::Bone::Head).Column(3);
    // Goes from the figure's space to the head's. A point 0.11 m above the bone becomes 0.1 m
    // above it.
    const auto inside = [bone](const Vector3& p) { return (p - bone) / kScale; };
    std::vector<Piece> pieces;
    for (const HeadPiece& part : parts) {
        // Sampling at shrunken coordinates also shrinks the distances, so the result is multiplied
        // by kScale to be in metres again: 0.01 becomes 0.011. The lambda holds its own copy of
        // the part.
        pieces.push_back({.body = [=](const Vector3& p) { return part.body(inside(p)) * kScale; },
                          .weights =
                              [](const Vector3&) {
                                  return std::vector<BoneWeight>{{pose::Bone::Head, 1}};
                              },
                          .middle = bone + Vector3{0, 0.19f, 0},
                          .reach = {0.26f, 0.3f, 0.3f},
                          .triangles = part.triangles,
                          .uvMap = [=](const Vector3& p, bool isBack) { return part.uvMap(inside(p), isBack); },
                          .cell = 0.008f});
    }
    // FigureMesh keeps its mesh and its bones as fields, so each mesh gets a new one.
    return FigureMesh(figure.stance()).Make(pieces);
}

// With `grown` above zero this is a cap of hair or a hat's shell at about that distance from the
// skin.
Field Skull(float grown = 0) {
    return Ellipsoid(kMiddle, kRadii + Vector3::one * grown);
}

// A position over the skull: degrees to the right of the nose, degrees up, and distance from the skin.
struct Over {
    float round, up, out = 0;

    // The angles set a direction, which the radii stretch to the ellipsoid's surface. Round 0 is
    // the nose and 90 the right side. An `up` above 90 passes over the crown and down the back,
    // which Mohawk relies on. A negative `out` sinks the place into the skull.
    Vector3 place() const {
        const float a = round * kPi / 180, b = up * kPi / 180;
        return kMiddle + Vector3{std::sin(a) * std::cos(b) * (kRadii.x + out), std::sin(b) * (kRadii.y + out),
                                 std::cos(a) * std::cos(b) * (kRadii.z + out)};
    }
};

// Cuts the hair off below the hairline, which runs from the forehead over the ears to the neck.
Field Scalp(Field hair) {
    // The half-space's direction points to the side that is removed, here down and forward. At z =
    // 0, hair remains above a height of about 0.124, and at the back of the head, at z = -0.138,
    // above about 0.029.
    return Intersection(std::move(hair), HalfSpace({0, 0.212f, 0.128f}, {0, -0.9f, 0.62f}), 0.01f);
}

// A lock of hair that follows the skull, swells, and ends in a point.
Field Lock(const Over& from, const Over& to, float radius) {
    // Shares of `radius` at the lock's four points. A radius of 0.02 gives 0.014, 0.02, 0.017 and
    // 0.004.
    constexpr float kGirth[] = {0.7f, 1, 0.85f, 0.2f};
    const auto at = [&](int step) {
        // The angles are interpolated rather than the points, so the lock bends around the skull
        // instead of cutting through it. They are plain numbers that don't wrap: from 350 to 10
        // would run the long way round.
        const float t = static_cast<float>(step) / 3;
        return Over{Lerp(from.round, to.round, t), Lerp(from.up, to.up, t), Lerp(from.out, to.out, t)}.place();
    };
    std::vector<Field> parts;
    for (int i = 0; i < 3; ++i) parts.push_back(Cone(at(i), at(i + 1), radius * kGirth[i], radius * kGirth[i + 1]));
    return Union(std::move(parts), 0);
}

// `way` is both the direction and the length of the spike, whose tip is 6 mm in radius.
Field Spike(const Over& root, const Vector3& way, float radius) {
    return Cone(root.place(), root.place() + way, radius, 0.006f);
}

// Returns up to `count` positions that are spread evenly over the scalp.
std::vector<Over> Scattered(int count, float lowest) {
    std::vector<Over> places;
    for (int i = 0; i < count; ++i) {
        // Equal steps in height cover equal areas of a sphere, which keeps the spacing even. For
        // 26 places down to -0.2, the first height is 0.977, or 78 degrees up, and the last is
        // -0.177, or 10 degrees down. `lowest` must not be below -1, where asin has no result.
        const float height = Lerp(1, lowest, (static_cast<float>(i) + 0.5f) / static_cast<float>(count));
        // Turning by 137.5 degrees, the golden angle, keeps successive places from lining up in
        // columns.
        const Over over = {137.5f * static_cast<float>(i), std::asin(height) * 180 / kPi};
        // The skull is grown by 10 cm so that a place on the skin lies deep inside it and only the
        // hairline decides. Places less than about 12 mm above the hairline are dropped, so the
        // result can be shorter than `count`.
        if (Scalp(Skull(0.1f))(over.place()) < -0.012f) places.push_back(over);
    }
    return places;
}

// With no distance from the skin, the locks are half sunk into the head and look flat.
Field Sideburns() {
    return Union({Lock({72, 25}, {76, -20}, 0.015f), Lock({-72, 25}, {-76, -20}, 0.015f)}, 0);
}

// Locks that fall over the forehead to both sides of a parting.
Field Bangs() {
    return Union({Lock({18, 58, 0.006f}, {-30, 14, 0.006f}, 0.026f), Lock({0, 62, 0.006f}, {-62, 2, 0.008f}, 0.028f),
                  Lock({28, 56, 0.006f}, {58, 4, 0.008f}, 0.026f), Lock({-62, 30}, {-70, -38, 0.018f}, 0.017f),
                  Lock({62, 30}, {70, -38, 0.018f}, 0.017f)},
                 0.004f);
}

Field Buzz() {
    return Scalp(Skull(0.01f));
}

Field Quiff() {
    std::vector<Field> locks = {Scalp(Skull(0.013f)), Sideburns()};
    for (const float round : {-36.0f, -13.0f, 10.0f, 33.0f}) {
        // Spikes near the middle are the highest: 0.093 at 10 degrees, but 0.075 at -36.
        const float high = 0.1f - std::abs(round) * 0.0007f;
        locks.push_back(Spike({round, 45, -0.004f}, {0.03f, high, 0.04f}, 0.036f));
        // The second row stands behind the first and twice as far to the sides. Its roots are sunk
        // deeper, so that the wider spikes don't show their round ends.
        locks.push_back(Spike({round * 2, 68, -0.008f}, {0.03f, high * 0.9f, -0.005f}, 0.038f));
    }
    locks.push_back(Spike({170, 55}, {0.01f, 0.04f, -0.05f}, 0.028f));
    return Union(std::move(locks), 0.008f);
}

Field Spikes() {
    std::vector<Field> locks = {Scalp(Skull(0.012f)), Sideburns()};
    for (const Over& over : Scattered(26, -0.2f)) {
        // The outward direction has length 1 before the lift up and back is added, so spikes on
        // the crown become longer than those at the sides: about 10 cm against 7.5 cm.
        const Vector3 way = Normalized(over.place() - kMiddle) + Vector3{0, 0.55f, -0.25f};
        locks.push_back(Spike(over, way * 0.064f, 0.034f));
    }
    for (const float round : {-28.0f, 0.0f, 28.0f})
        locks.push_back(Lock({round, 52}, {round * 1.2f, 18, 0.01f}, 0.022f));
    return Union(std::move(locks), 0.005f);
}

Field Mop() {
    std::vector<Field> locks = {Scalp(Skull(0.014f)), Bangs()};
    for (float round = 85; round < 280; round += 27) {
        // 0 beside the ears and 1 straight behind. The lock at 85 degrees ends 8 degrees below the
        // middle of the skull, and the one at 193 ends 39 below, so the hair is longest at the
        // neck.
        const float behind = 1 - std::abs(round - 180) / 95;
        locks.push_back(Lock({round - 14, 66, 0.006f}, {round, -8 - 36 * behind, 0.03f}, 0.032f));
    }
    locks.push_back(Spike({150, 72}, {0.02f, 0.06f, -0.03f}, 0.02f));
    return Union(std::move(locks), 0.005f);
}

Field FlatTop() {
    const Field block = Cone({0, 0.17f, -0.004f}, {0, 0.42f, 0.004f}, 0.124f, 0.136f);
    // The cutting plane rises towards the front: the top is at 0.331 where z is 0.1, and at 0.299
    // where z is -0.1. The large softness rounds its edge. Scalp comes last, so that it trims the
    // block as well.
    return Scalp(Union({Skull(0.009f), Intersection(block, HalfSpace({0, 0.315f, 0}, {0, 1, -0.16f}), 0.025f)}, 0.01f));
}

Field Mohawk() {
    std::vector<Field> locks;
    // Eight spikes, from 42 to 189 degrees, run from the forehead over the crown to the back of
    // the head. There is no layer of hair under them, so the sides stay bare.
    for (float up = 42; up < 200; up += 21) {
        const Over root = {0, up, -0.006f};
        locks.push_back(Spike(root, Normalized(root.place() - kMiddle) * 0.085f + Vector3{0, 0.012f, -0.02f}, 0.042f));
    }
    return Union(std::move(locks), 0.012f);
}

// Sets `count` balls of radius `curl` into a smooth mass of hair that stands `out` from the skin.
// Both are lifted up and back by the same amount, so that they stay aligned.
Field Curly(float out, float curl, int count) {
    const Vector3 lift = {0, out * 0.6f, -out * 0.3f};
    std::vector<Field> curls = {Buzz(), Scalp(Ellipsoid(kMiddle + lift, kRadii + Vector3::one * out))};
    for (Over over : Scattered(count, -0.5f)) {
        // The centre lies a little below the surface of the mass, so 55 percent of the radius
        // stands out. For Curls that is about 2 cm. The loop variable is a copy because its
        // distance changes here.
        over.out = out - curl * 0.45f;
        curls.push_back(Ball(over.place() + lift, curl));
    }
    return Union(std::move(curls), 0.01f);
}

Field Curls() {
    return Curly(0.016f, 0.036f, 44);
}

Field Afro() {
    return Curly(0.05f, 0.05f, 40);
}

Field Dreads() {
    std::vector<Field> locks = {Scalp(Skull(0.012f))};
    // Eleven dreads from one temple around the back to the other. Each has three parts that share
    // their end points: over the crown, down the side, and hanging.
    for (float round = 62; round < 300; round += 23.5f) {
        const Vector3 bend = Over{round, 32, 0.022f}.place(), side = Over{round, -4, 0.03f}.place();
        // The sine only makes the lengths irregular, between 6 and 12 cm.
        const float length = 0.09f + 0.03f * std::sin(round);
        // The end is straight below `side`, but 8 percent further from the head's axis, so that
        // the dreads spread a little.
        const Vector3 end = {side.x * 1.08f, side.y - length, side.z * 1.08f};
        locks.push_back(Union({Cone(Over{round, 75, 0.012f}.place(), bend, 0.02f, 0.021f),
                               Cone(bend, side, 0.021f, 0.02f), Cone(side, end, 0.02f, 0.016f)},
                              0));
    }
    for (const float round : {-34.0f, -6.0f, 26.0f})
        locks.push_back(Lock({round, 72, 0.016f}, {round * 1.4f, 20, 0.03f}, 0.023f));
    return Union(std::move(locks), 0.003f);
}

// The bun's centre is 5 cm from the skin and its radius 4.8 cm, so it needs the layer of hair
// below it to be attached.
Field Topknot() {
    return Union({Scalp(Skull(0.013f)), Sideburns(), Ball(Over{180, 66, 0.05f}.place(), 0.048f)}, 0.008f);
}

// Hair that is tied into a knot, from which a braid can hang.
Field Tied() {
    return Union({Scalp(Skull(0.016f)), Bangs(), Ball({0, 0.225f, -0.145f}, 0.038f)}, 0.006f);
}

// Two buns, and a lock on each side of the face. A cap hides the buns, but not the locks.
Field Buns() {
    return Union(
        {Scalp(Skull(0.014f)), Lock({62, 34}, {70, -36, 0.014f}, 0.021f), Lock({-62, 34}, {-70, -36, 0.014f}, 0.021f),
         Ball(Over{100, 46, 0.05f}.place(), 0.064f), Ball(Over{-100, 46, 0.05f}.place(), 0.064f)},
        0.008f);
}

Field Bob() {
    const Field bell = Union({Skull(0.018f), Ellipsoid({0, 0.06f, -0.02f}, {0.15f, 0.12f, 0.138f})}, 0.03f);
    // The space that is cut out of the bell, so that the face stays free.
    const Field face = Cone({0, 0.1f, 0.11f}, {0, -0.05f, 0.09f}, 0.112f, 0.112f);
    // The fringe is one piece, cut at a slant. Separate thin locks, as in the other styles, would leave holes in such
    // smooth hair.
    const Field fringe = Intersection(Skull(0.02f), HalfSpace({0, 0.176f, 0.12f}, {0.32f, -1, 0}), 0.012f);
    // The fringe is added after the face is cut out, or the cut would take it away too. Its lower
    // edge is at a height of 0.144 where x is -0.1, and at 0.208 where x is 0.1.
    return Union(
        {Difference(Intersection(bell, HalfSpace({0, 0.012f, 0}, {0, -1, -0.2f}), 0.02f), face, 0.012f), fringe},
        0.012f);
}

constexpr HairStyle kStyles[] = {{"Buzz", Buzz},       {"Quiff", Quiff},     {"Spikes", Spikes}, {"Mop", Mop},
                                 {"FlatTop", FlatTop}, {"Mohawk", Mohawk},   {"Curls", Curls},   {"Afro", Afro},
                                 {"Dreads", Dreads},   {"Topknot", Topknot}, {"Tied", Tied},     {"Buns", Buns},
                                 {"Bob", Bob}};

// The axis of hats. It leans back, since a hat's edge is higher at the forehead than at the back of the head.
constexpr Vector3 kHatUp = {0, 0.96f, -0.28f};

// kHatUp has length 1, since 0.96 and 0.28 squared add up to 1, so `height` is a true distance
// from the skull's middle.
Vector3 OnHatAxis(float height) {
    return kMiddle + kHatUp * height;
}

// Keeps the layer between two heights on the hat axis. A `to` of 1 is far above any hat and leaves
// its top whole.
Field Slice(Field body, float from, float to) {
    return Intersection(Intersection(std::move(body), HalfSpace(OnHatAxis(from), -kHatUp), 0.008f),
                        HalfSpace(OnHatAxis(to), kHatUp), 0.008f);
}

const Vector2 kMain = {0.5f, 0.15f}, kTrim = {0.5f, 0.5f};

}  // namespace

std::shared_ptr<Mesh> Head(const PlayerShapes& figure) {
    // The jaw factor widens the cheeks once and the chin twice, so a value above 1 makes the chin
    // change most.
    const float jaw = figure.physique().jaw;
    const Field face = Union({Skull(), Ellipsoid({0, 0.08f, 0.02f}, {0.094f * jaw, 0.088f, 0.102f}),
                              Ellipsoid({0, 0.008f, 0.066f}, {0.04f * jaw * jaw, 0.03f, 0.04f})},
                             0.04f);
    const Field nose = Cone({0, 0.105f, 0.122f}, {0, 0.078f, 0.133f}, 0.007f, 0.0125f * jaw);
    const Vector3 ear = {0.016f, 0.03f, 0.02f};
    const Field ears = Union({Ellipsoid({0.124f, 0.1f, -0.008f}, ear), Ellipsoid({-0.124f, 0.1f, -0.008f}, ear)}, 0);
    // The texture shows the face, 32 centimetres wide and high. The back of the head has the colours of the texture's
    // left edge, which the face doesn't reach.
    const UvMap uvMap = [](const Vector3& p, bool isBack) {
        // Here p is in the head's own space. The nose's tip, at height 0.078, gets (0.5, 0.63).
        // The crown would come too close to the texture's upper edge, so it is held at 0.02.
        return Vector2{isBack ? 0.03f : 0.5f - p.x / 0.32f, std::max(0.02f, (0.28f - p.y) / 0.32f)};
    };
    return Make(figure, {{Union({face, nose, ears}, 0.01f), 760, uvMap}});
}

std::span<const HairStyle> HairStyles() {
    return kStyles;
}

std::shared_ptr<Mesh> Hair(const PlayerShapes& figure, const HairStyle& style) {
    return Make(figure, {{style.sculpt(), 900, Along({0, 0.38f, 0}, {0, 0, 0})}});
}

std::shared_ptr<Mesh> HairBelowCap(const PlayerShapes& figure, const HairStyle& style) {
    // The cut is at 0.03 on the hat axis, while Cap starts at 0.02 and Beanie's brim at 0.012.
    // Hair and hat must overlap like this, or a gap would show between them.
    const Field rest = Intersection(Grown(style.sculpt(), -0.005f), HalfSpace(OnHatAxis(0.03f), kHatUp), 0.008f);
    return Make(figure, {{rest, 400, Along({0, 0.38f, 0}, {0, 0, 0})}});
}

std::shared_ptr<Mesh> Headband(const PlayerShapes& figure) {
    // The band lies higher above the skull at the forehead than at the back, because locks fall over the forehead.
    const Field band = Ellipsoid(kMiddle + Vector3{0, 0, 0.005f}, kRadii + Vector3::one * 0.029f);
    return Make(figure, {{Slice(band, 0.008f, 0.054f), 200, Along(OnHatAxis(0.008f), OnHatAxis(0.054f))}});
}

std::shared_ptr<Mesh> Cap(const PlayerShapes& figure) {
    const Field peak = Ellipsoid({0, 0.205f, 0.13f}, {0.105f, 0.013f, 0.115f});
    // The button's centre, at 0.168, is just above the top of the shell, so about half of it
    // shows. The peak is a piece of its own because each piece has one place in the texture.
    return Make(figure,
                {{Union({Slice(Skull(0.036f), 0.02f, 1), Ball(OnHatAxis(0.168f), 0.014f)}, 0), 260, ConstantUv(kMain)},
                 {peak, 100, ConstantUv(kTrim)}});
}

std::shared_ptr<Mesh> Beanie(const PlayerShapes& figure) {
    const Field wool = Union({Skull(0.02f), Ball(OnHatAxis(0.08f), 0.1f)}, 0.03f);
    // The wool starts at 0.03, behind the brim, which is 12 mm thicker and hides its edge. The
    // pompom is far from the brim but shares its piece, since both have the trim's colour.
    return Make(figure, {{Slice(wool, 0.03f, 1), 200, ConstantUv(kMain)},
                         {Union({Slice(Skull(0.032f), 0.012f, 0.064f), Ball(OnHatAxis(0.2f), 0.036f)}, 0), 260,
                          ConstantUv(kTrim)}});
}

std::shared_ptr<Mesh> Goggles(const PlayerShapes& figure) {
    // A layer from 4 to 20 mm above the skin. All of the goggles are cut from it, so they follow
    // the curve of the face.
    const Field shell = Difference(Skull(0.02f), Skull(0.004f), 0.004f);
    const auto lenses = [](float grown) {
        const Vector3 radii = {0.04f + grown, 0.03f + grown, 0.2f};
        return Union({Ellipsoid({0.052f, 0.108f, 0.16f}, radii), Ellipsoid({-0.052f, 0.108f, 0.16f}, radii)}, 0);
    };
    const Field front = HalfSpace({0, 0, 0.03f}, {0, 0, -1});
    // A band 18 mm high that has no limits in x and z. It becomes a strap only when it is cut with
    // the shell.
    const Field strap = [](const Vector3& p) { return std::abs(p.y - 0.118f) - 0.009f; };
    // The lenses are removed after the strap is added, so that it doesn't run across the openings.
    // What remains are rims 11 mm wide and the strap.
    const Field frame = Difference(Union({Intersection(lenses(0.011f), front, 0), strap}, 0),
                                   Intersection(lenses(0), front, 0), 0.003f);
    return Make(figure, {{Intersection(shell, frame, 0.004f), 420, ConstantUv(kMain)}});
}

}  // namespace hc::heads
