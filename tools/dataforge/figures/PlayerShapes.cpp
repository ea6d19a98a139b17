/*
 * Sculpts a player's skin, clothes and accessories around one standing pose and turns them into
 * skinned meshes. Shapes are distance fields, negative inside, placed in the bones' own spaces and
 * scaled by the physique, so they fit each body. Clothes are mostly the body's own fields, grown
 * by some millimetres and cut. Each shape becomes a Piece with bone weights, a search box and
 * texture coordinates, and Make joins the pieces into a mesh. The thicknesses decide what lies on
 * top, so a change to one layer affects those above it. Skin and the cloth over it share their
 * weights, so that they bend alike.
 */
#include "tools/dataforge/figures/PlayerShapes.h"

#include <algorithm>
#include <cmath>

#include "tools/dataforge/figures/ToStage.h"

namespace hc {

using namespace sculpt;
using pose::Bone;

namespace {

// Returns the pose for sculpting. Arms and legs are spread a little, so that neighbouring shapes don't merge.
pose::Figure Stance(const pose::Body& body) {
    pose::Pose stance;
    const auto set = [&](pose::Channel channel, std::initializer_list<double> values) {
        // Copies the values to where the channel's numbers start. More values than the channel has
        // would run into the numbers after it.
        std::copy(values.begin(), values.end(), stance.numbers.begin() + static_cast<long>(Info(channel).first));
    };
    set(pose::Channel::RHand, {0.52, -0.42, 0.02});
    set(pose::Channel::LHand, {-0.52, -0.42, 0.02});
    set(pose::Channel::RPalm, {-0.78, -0.62, 0});
    set(pose::Channel::LPalm, {0.78, -0.62, 0});
    set(pose::Channel::RFoot, {0.21, 0, 0});
    set(pose::Channel::LFoot, {-0.21, 0, 0});
    return pose::PoseBody(stance, body);
}

constexpr int kSides[] = {1, -1};  // right, left
struct SideBones {
    Bone upperArm, forearm, hand, thigh, calf, foot, toe;
};
constexpr SideBones kRight = {Bone::RUpperArm, Bone::RForearm, Bone::RHand, Bone::RThigh,
                              Bone::RCalf,     Bone::RFoot,    Bone::RToe};
constexpr SideBones kLeft = {Bone::LUpperArm, Bone::LForearm, Bone::LHand, Bone::LThigh,
                             Bone::LCalf,     Bone::LFoot,    Bone::LToe};
// Right is the side with positive x, so `side` also serves as a sign in coordinates.
const SideBones& BonesOf(int side) {
    return side > 0 ? kRight : kLeft;
}

// Half the length over which neighbouring bones of the trunk and legs blend, in metres. The blend
// at each joint is 12 cm long.
constexpr float kTrunkSoftness = 0.06f;

// The texture of a top covers this rectangle, in front and behind. The numbers are the heights of its lower and upper
// edge, and half its width for a slim figure, in metres. data/people/clothes.svg draws the trim where a top has holes
// for neck and arms.
constexpr float kTopLow = 0.8f, kTopHigh = 1.5f, kTopSide = 0.25f;

// Texture coordinates for accessories. Their texture has the main colour, and a stripe of the trim's colour across its
// middle.
constexpr Vector2 kMainSpot = {0.5f, 0.15f};
constexpr Vector2 kTrimSpot = {0.5f, 0.5f};

// A hole from front to back.
Field Tunnel(float x, float y, float halfWidth, float halfHeight) {
    // The point's z is replaced by 0, so the oval has the same outline at any depth and cuts
    // through front and back alike.
    return [oval = Ellipsoid({x, y, 0}, {halfWidth, halfHeight, 1})](const Vector3& p) { return oval({p.x, p.y, 0}); };
}

// Cuts a shape off at two points, at right angles to the line between them.
Field Between(Field body, const Vector3& from, const Vector3& to, float softness) {
    // Each direction points away from the part to keep, since a half-space removes what lies in
    // its direction.
    return Intersection(Intersection(std::move(body), HalfSpace(from, from - to), softness), HalfSpace(to, to - from),
                        softness);
}

// Rises from 0 to 1 without a kink at either end: from -0.06 to 0.06, a value of 0.03 gives 0.84.
// With `from` above `to` it falls instead, as in Skin. The two must not be equal.
float SmoothStep(float from, float to, float value) {
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}  // namespace

// The body is read here to pose the skeleton, so `physique.body` must not be null.
PlayerShapes::PlayerShapes(const Physique& physique) : m_physique(physique), m_stance(Stance(*physique.body)) {}

// Takes a point in a bone's own space, in metres, and returns it in the space where the meshes are
// made. Shapes that are placed through it move along when the stance or the body's proportions
// change.
Vector3 PlayerShapes::In(Bone bone, float x, float y, float z) const {
    const pose::BoneTransform& place = m_stance[bone];
    return ToStage(place.position + place.rotation * pose::Vec{x, y, z});
}

// --- bone weights

BoneWeights PlayerShapes::ChainWeights(std::vector<Bone> bones, float softness) const {
    // The point where two bones meet, and the direction from the middle of the first bone to the middle of the second.
    struct Joint {
        Vector3 place, way;
    };
    std::vector<Joint> joints;
    // The bones of the trunk reach up from their origin and those of the limbs reach down, so the
    // middle is sought in opposite directions. The comparison relies on the order of the Bone
    // values.
    const auto middle = [this](Bone bone) { return In(bone, 0, bone <= Bone::HeadNub ? 0.06f : -0.2f, 0); };
    for (size_t i = 1; i < bones.size(); ++i) {
        // A chain may run up or down the skeleton. The joint belongs to the child of the two
        // bones: between Spine2 and Spine1 it is that of Spine2, between upper arm and forearm
        // that of the forearm.
        const bool isUpwards = BoneParent(bones[i - 1]) == bones[i];
        joints.push_back({At(bones[isUpwards ? i - 1 : i]), Normalized(middle(bones[i]) - middle(bones[i - 1]))});
    }
    // The function owns copies of the bones and joints, so it doesn't need this object later.
    // `bones` must have at least one entry. With a single bone there is no joint, and `softness`
    // isn't used, so it can be 0.
    return [=](const Vector3& p) {
        std::vector<BoneWeight> weights = {{bones[0], 1}};
        for (size_t i = 1; i < bones.size(); ++i) {
            const Joint& joint = joints[i - 1];
            // 0 at `softness` before the joint, one half at the joint, and 1 at `softness` after
            // it.
            const float beyond = SmoothStep(-softness, softness, Dot(p - joint.place, joint.way));
            const float whole = weights.back().weight;
            // Each joint divides what the last bone still has, so the sum stays 1. If a point is
            // wholly past the first joint and a quarter past the second, its weights are 0, 0.75
            // and 0.25.
            weights.back().weight = whole * (1 - beyond);
            weights.push_back({bones[i], whole * beyond});
        }
        return weights;
    };
}

// Blends two chains that differ only in their leg, so that one piece of cloth can cover the trunk
// and both thighs.
BoneWeights PlayerShapes::TrunkWeights() const {
    constexpr float kMiddle = 0.03f;
    const auto downTo = [this](const SideBones& b) {
        return ChainWeights({Bone::Spine2, Bone::Spine1, Bone::Spine, Bone::Pelvis, b.thigh, b.calf}, kTrunkSoftness);
    };
    return [right = downTo(kRight), left = downTo(kLeft)](const Vector3& p) {
        // The legs blend within 3 cm of the middle. At x = 0 each side counts half, and from x =
        // 0.03 only the right one does.
        const float share = SmoothStep(-kMiddle, kMiddle, p.x);
        std::vector<BoneWeight> weights = right(p);
        for (BoneWeight& entry : weights) entry.weight *= share;
        // The trunk's bones are in both lists, so they occur twice in the result. Together their
        // two weights are what one chain alone would give.
        for (const BoneWeight& entry : left(p)) weights.push_back({entry.bone, entry.weight * (1 - share)});
        return weights;
    };
}

// The hand isn't in the chain because it is a separate piece with its own weights.
BoneWeights PlayerShapes::ArmWeights(int side) const {
    const SideBones& b = BonesOf(side);
    return ChainWeights({b.upperArm, b.forearm}, 0.04f);
}

// --- the body

Field PlayerShapes::Torso() const {
    const float chest = m_physique.chest, waist = m_physique.waist, hips = m_physique.hips;
    // Ribs, waist and hips are rolls that lie across the body.
    const auto roll = [this](Bone bone, float height, float halfWidth, float radius) {
        return Cone(In(bone, -halfWidth, height, 0), In(bone, halfWidth, height, 0), radius, radius);
    };
    // The ribs have no measure of their own and lie halfway between chest and waist.
    const float ribs = (chest + waist) / 2;
    const Field rolls = Union(
        {roll(Bone::Spine2, 0.01f, 0.058f * chest, 0.108f * chest), roll(Bone::Spine1, 0, 0.045f * ribs, 0.102f * ribs),
         roll(Bone::Spine, 0, 0.04f * waist, 0.098f * waist), roll(Bone::Pelvis, -0.01f, 0.048f * hips, 0.104f * hips)},
        0.07f);
    // The rolls are round, so they are flattened to 86 percent from front to back. For a chest of
    // 1, the uppermost is 0.166 to each side but only 0.093 deep. Shoulders, bust and belly are
    // added later and keep their depth.
    std::vector<Field> parts = {Stretched(rolls, At(Bone::Spine1), {1, 1, 0.86f})};
    for (const int side : kSides) {
        const Vector3 shoulder = At(BonesOf(side).upperArm);
        // A slope from the neck to just short of the shoulder joint, where the arm takes over.
        parts.push_back(Cone(In(Bone::Neck, 0.02f * static_cast<float>(side), -0.004f, -0.016f),
                             {shoulder.x * 0.94f, shoulder.y - 0.028f * m_physique.limbs, shoulder.z}, 0.044f,
                             0.047f * m_physique.limbs));
    }
    // The value is the ellipsoid's depth. At 0 there would be no volume, so the shape is left out.
    // The same holds for the belly.
    if (m_physique.bust > 0)
        parts.push_back(Ellipsoid(In(Bone::Spine2, 0, 0, 0.06f), {0.115f, 0.06f, m_physique.bust}));
    if (m_physique.belly > 0)
        parts.push_back(Ellipsoid(In(Bone::Spine, 0, 0.04f, 0.03f), {0.17f, 0.16f, m_physique.belly}));
    return Union(std::move(parts), 0.04f);
}

// `limbs` scales the thickness and `arms` the length. Shoulder and upper arm overlap by 1.5 cm, so
// that they merge without a notch.
Field PlayerShapes::Arm(int side) const {
    const SideBones& b = BonesOf(side);
    const float g = m_physique.limbs;
    const auto length = static_cast<float>(m_physique.body->arms);
    const Field shoulder =
        Cone(In(b.upperArm, 0, -0.008f * g, 0), In(b.upperArm, 0, -0.085f, 0), 0.046f * g, 0.055f * g);
    const Field upper = Limb(In(b.upperArm, 0, -0.07f, 0), In(b.upperArm, 0, -0.28f * length, 0),
                             {0.046f * g, 0.053f * g, 0.05f * g, 0.04f * g});
    const Field fore = Limb(In(b.forearm, 0, 0, 0), In(b.forearm, 0, -0.245f * length, 0),
                            {0.04f * g, 0.048f * g, 0.039f * g, 0.03f * g});
    return Union({shoulder, upper, fore}, 0.012f);
}

// For everything that is worn on an arm or is part of it. The shared weights let skin, sleeves and
// bands bend together at the elbow. The box reaches from the shoulder to the hand, so `body` must
// fit in there.
Piece PlayerShapes::OnArm(int side, Field body, size_t triangles, UvMap uvMap) const {
    const SideBones& b = BonesOf(side);
    const Vector3 middle = (At(b.upperArm) + At(b.hand)) * 0.5f;
    return {std::move(body), ArmWeights(side), middle, {0.32f, 0.36f, 0.18f}, triangles, std::move(uvMap)};
}

Piece PlayerShapes::Hand(int side) const {
    const Bone hand = BonesOf(side).hand;
    const auto s = static_cast<float>(side);  // direction of x to which the back of the hand points
    // The square root makes hands grow more slowly than limbs: when `limbs` is 1.21, they are 10
    // percent larger.
    const float big = 1.14f * std::sqrt(m_physique.limbs);
    // Mirrors x for the left hand, so that one set of numbers serves both. Negative x is towards
    // the palm.
    const auto at = [&](float x, float y, float z) { return In(hand, s * x * big, y * big, z * big); };
    std::vector<Field> parts = {Cone(at(0, -0.04f, 0.014f), at(0, -0.08f, 0.022f), 0.026f * big, 0.02f * big),
                                Cone(at(0, -0.04f, -0.012f), at(0, -0.08f, -0.02f), 0.026f * big, 0.019f * big),
                                Cone(at(0, 0.01f, 0), at(0, -0.04f, 0), 0.027f * big, 0.027f * big)};
    // The fingers of the right hand are bent around a ball, the little finger most. The left hand is open, as for a
    // wave.
    const bool isOpen = side < 0;
    // `bend` scales how far the fingers lean towards the palm, and `spread` how far their tips
    // stand apart compared with their roots.
    const float bend = isOpen ? 0.3f : 1, spread = isOpen ? 1.5f : 1.14f;
    for (int finger = 0; finger < 4; ++finger) {
        // Finger 0 is the index finger, at z = 0.032, and finger 3 the little one, at -0.034. Each
        // bends 4 mm more than the one before it.
        const float z = 0.032f - 0.022f * static_cast<float>(finger), curl = 0.004f * static_cast<float>(finger);
        // When open, the second finger is the longest, with 0.175. When bent, the tips get closer
        // to the wrist from 0.152 to 0.128, because a curled finger reaches less far.
        const float length = isOpen ? 0.176f - 0.006f * std::abs(static_cast<float>(finger) - 1.2f) : 0.152f - 2 * curl;
        // The middle joint has half of the spread, so that it lies between the root and the tip.
        const Vector3 middle = at(-(0.008f + curl) * bend, -0.128f + curl, z * (1 + spread) / 2);
        parts.push_back(Cone(at(0.002f, -0.088f, z), middle, 0.012f * big, 0.0112f * big));
        parts.push_back(Cone(middle, at(-(0.034f + curl) * bend, -length, z * spread), 0.0112f * big, 0.01f * big));
    }
    const Vector3 thumb = isOpen ? at(-0.008f, -0.06f, 0.06f) : at(-0.014f, -0.062f, 0.052f);
    const Vector3 tip = isOpen ? at(-0.014f, -0.088f, 0.084f) : at(-0.03f, -0.092f, 0.056f);
    parts.push_back(Cone(at(0, -0.03f, 0.026f), thumb, 0.017f * big, 0.013f * big));
    parts.push_back(Cone(thumb, tip, 0.013f * big, 0.011f * big));
    // There is no uvMap, so the default of Piece applies: the texture's centre, which is also
    // kTrimSpot. The hands therefore match the arms. The cells are smaller than usual because
    // fingers are thin.
    return {.body = Union(std::move(parts), 0.005f),
            .weights = ChainWeights({hand}, 0),
            .middle = at(0, -0.07f, 0),
            .reach = Vector3::one * 0.16f,
            .triangles = 260,
            .cell = 0.007f};
}

std::shared_ptr<Mesh> PlayerShapes::Skin() const {
    std::vector<Piece> pieces;
    for (const int side : kSides) {
        pieces.push_back(OnArm(side, Arm(side), 340, ConstantUv(kTrimSpot)));
        pieces.push_back(Hand(side));
    }
    // The upper part of the chest, which is visible in a jersey's holes for neck and arms. Its lower edge gets thinner,
    // so that it stays below the cloth.
    const float cut = At(Bone::Spine1).y + 0.04f;
    const Field chest = [torso = Torso(), cut](const Vector3& p) {
        // Adding to a distance makes the shape thinner: by 2 cm at the cut, 1 cm at 3 cm above it,
        // and nothing from 6 cm. The second term removes all that lies below the cut.
        return std::max(torso(p) + 0.02f * SmoothStep(cut + 0.06f, cut, p.y), cut - p.y);
    };
    pieces.push_back({chest, TrunkWeights(), At(Bone::Spine2), {0.32f, 0.26f, 0.24f}, 340});
    const float thick = 0.05f * m_physique.limbs;
    // The neck reaches into both chest and head, so no gap opens when the head turns. Its weights
    // pass from the chest over the neck to the head.
    pieces.push_back({Cone(In(Bone::Neck, 0, -0.01f, -0.006f), In(Bone::Head, 0, 0.04f, 0), thick * 1.08f, thick),
                      ChainWeights({Bone::Spine2, Bone::Neck, Bone::Head}, 0.04f),
                      At(Bone::Head),
                      {0.1f, 0.2f, 0.1f},
                      90});
    return Make(pieces);
}

std::shared_ptr<Mesh> PlayerShapes::Legs() const {
    std::vector<Piece> pieces;
    const float g = m_physique.limbs;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        // The thigh starts 24 cm below the hip. Shorts reach 35 cm down, so they cover its upper
        // end by 11 cm.
        const Field thigh = Limb(In(b.thigh, 0, -0.24f, 0), At(b.calf), {0.068f * g, 0.068f * g, 0.054f * g});
        const Field calf = Limb(At(b.calf), In(b.calf, 0, -0.31f, 0), {0.052f * g, 0.06f * g, 0.05f * g, 0.036f * g});
        // These are the weights of shorts and trousers too. With others, the knees could poke
        // through the cloth.
        pieces.push_back({Union({thigh, calf}, 0.01f), TrunkWeights(), At(b.calf), {0.16f, 0.4f, 0.16f}, 240});
    }
    return Make(pieces);
}

// --- clothes

Piece PlayerShapes::Top(Field holes) const {
    // Makes the part that jerseys and shirts share: the torso and a skirt over the hips, cut off
    // level below the pelvis. `holes` is taken out last, so it goes through all layers.
    const Vector3 hips = At(Bone::Pelvis);
    // Around the hips, a top hangs loose over the waistband.
    const Field skirt = Grown(Trunks(0.3f, 0.1f), 0.014f);
    Field cloth = Union({Grown(Torso(), 0.012f), skirt}, 0.03f);
    cloth = Intersection(cloth, HalfSpace(hips + Vector3{0, -0.045f, 0}, -Vector3::up), 0.012f);
    // The texture's rectangle gets wider with the body, so a print keeps its place on the chest.
    const float side = kTopSide * m_physique.width;
    // Cloth is 12 mm from the skin. Thin layers need small cells, or skin and cloth could cross
    // between the grid's points.
    return {.body = Difference(cloth, std::move(holes), 0.008f),
            .weights = TrunkWeights(),
            .middle = At(Bone::Spine1) + Vector3{0, 0.04f, 0},
            .reach = {0.34f, 0.38f, 0.28f},
            .triangles = 1000,
            .uvMap = FrontAndBack({-side, kTopLow}, {side, kTopHigh}),
            .cell = 0.009f};
}

std::shared_ptr<Mesh> PlayerShapes::Jersey() const {
    // The holes are at fixed heights, like the texture's rectangle, and their widths grow with the
    // body as it does. This keeps them on the trim that is drawn around them. For a width of 1, an
    // armhole spans x from 0.13 to 0.3.
    const float w = m_physique.width;
    return Make({Top(Union({Tunnel(0, 1.47f, 0.075f * w, 0.115f), Tunnel(0.215f * w, 1.41f, 0.085f * w, 0.18f),
                            Tunnel(-0.215f * w, 1.41f, 0.085f * w, 0.18f)},
                           0))});
}

std::shared_ptr<Mesh> PlayerShapes::Shirt() const {
    // The collar is tighter than a jersey's, and there are no armholes, since sleeves cover those
    // places.
    std::vector<Piece> pieces = {Top(Tunnel(0, 1.47f, 0.07f * m_physique.width, 0.075f))};
    for (const int side : kSides) {
        const Bone arm = BonesOf(side).upperArm;
        const Vector3 top = At(arm), hem = In(arm, 0, -0.17f, 0);
        // For `limbs` of 1 this is 0.068, some 13 mm more than the upper arm's thickest part.
        const float radius = 0.06f * m_physique.limbs + 0.008f;
        // The cloth goes on to 0.22, past the hem at 0.17, so that the cut leaves a flat end and
        // not a round one.
        const Field cloth = Limb(In(arm, 0, -0.008f * m_physique.limbs, 0), In(arm, 0, -0.22f, 0),
                                 {radius * 0.84f, radius, radius, radius});
        // Sleeves use a strip at the texture's left edge, which the body of the shirt doesn't reach.
        const UvMap strip = [along = Along(top, hem)](const Vector3& p, bool) {
            return Vector2{0.012f, along(p, false).y};
        };
        // A sleeve is a piece of its own because it bends with the arm, while the rest follows the
        // trunk.
        pieces.push_back(OnArm(side, Intersection(cloth, HalfSpace(hem, hem - top), 0.01f), 160, strip));
    }
    return Make(pieces);
}

// Returns the shape of shorts or trousers, around the hips and both legs. `length` is the distance from the hip joint
// to the hem, and `width` is the hem's radius for the slim body type.
Field PlayerShapes::Trunks(float length, float width) const {
    // The length of the thigh. A longer leg bends at the knee and goes on along the calf: a length
    // of 0.75 ends 0.32 below the knee.
    constexpr float kThigh = 0.43f;
    const float hips = m_physique.hips, g = m_physique.limbs;
    const float top = 0.06f + 0.026f * hips;
    std::vector<Field> parts;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        // Moved 12 mm towards the middle, so that the legs meet below the seat.
        const Vector3 hip = In(b.thigh, -0.012f * static_cast<float>(side), -0.02f, 0);
        const bool isLong = length > kThigh;
        const Bone last = isLong ? b.calf : b.thigh;
        const Vector3 hem = In(last, 0, isLong ? kThigh - length : -length, 0);
        const Field leg =
            isLong
                ? Union({Cone(hip, At(b.calf), top, 0.074f * g), Cone(At(b.calf), hem, 0.074f * g, width * g)}, 0.01f)
                : Cone(hip, hem, top, width * (1 + g) / 2);
        // The hem is cut at right angles to the last bone, which removes the cone's round end.
        // Above the knee, its radius grows only half as much as the limbs: by 10 percent when
        // `limbs` is 1.2.
        parts.push_back(Intersection(leg, HalfSpace(hem, hem - At(last)), 0.012f));
    }
    const Field seat = Cone(In(Bone::Pelvis, -0.046f * hips, 0, 0), In(Bone::Pelvis, 0.046f * hips, 0, 0),
                            0.104f * hips, 0.104f * hips);
    parts.push_back(Stretched(seat, At(Bone::Pelvis), {1, 1, 0.9f}));
    return Union(std::move(parts), 0.02f);
}

// Cuts Trunks off 2 cm above the pelvis, where the top hangs over it, and wraps the texture around
// each leg.
std::shared_ptr<Mesh> PlayerShapes::Lower(float length, float width, size_t triangles) const {
    const Vector3 hips = At(Bone::Pelvis);
    const Field cloth = Intersection(Trunks(length, width), HalfSpace(hips + Vector3{0, 0.02f, 0}, Vector3::up), 0.03f);
    // The texture follows the legs, so that a stripe stays on their outer side.
    const UvMap uvMap = [flat = FrontAndBack({-2, hips.y - length - 0.02f}, {2, hips.y}), hip = At(Bone::RThigh),
                         foot = At(Bone::RFoot)](const Vector3& p, bool isBack) {
        // The x of the leg's axis at this height. The right leg serves for both, because the left
        // is mirrored onto it by the absolute value of x.
        const float middle = Lerp(hip.x, foot.x, (hip.y - p.y) / (hip.y - foot.y));
        const Vector3 out = Normalized(Vector3{std::abs(p.x) - middle, 0, p.z - hip.z});
        // How far around the leg the point is: 0 on the inner side, 0.5 in front or behind, and 1
        // on the outer side. Rounding can take the cosine slightly past 1, where acos has no
        // result, hence the clamp.
        const float round = std::acos(std::clamp(-out.x, -1.0f, 1.0f)) / kPi;
        // Unrolls the leg: its outer side lands at x = 2 or -2, the edges of the rectangle, and
        // its front at 1 or -1. The sign of x tells the legs apart.
        return flat({std::copysign(2 * round, p.x), p.y, 0}, isBack);
    };
    // The box depends on the length, or long trousers would be cut off. For 0.35 it reaches from 8
    // cm above the pelvis to 43 cm below it.
    return Make({{cloth,
                  TrunkWeights(),
                  hips - Vector3{0, length / 2, 0},
                  {0.34f, length / 2 + 0.08f, 0.22f},
                  triangles,
                  uvMap}});
}

std::shared_ptr<Mesh> PlayerShapes::Shorts() const {
    return Lower(0.35f, 0.096f, 620);
}

std::shared_ptr<Mesh> PlayerShapes::Trousers() const {
    return Lower(0.75f, 0.052f, 900);
}

std::shared_ptr<Mesh> PlayerShapes::Shoes() const {
    std::vector<Piece> pieces;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        const auto at = [&](float y, float z) { return In(b.foot, 0, y, z); };
        const Vector3 ankle = At(b.foot);
        // The texture shows the shoe and the sock from the side, 40 centimetres long and 30 high.
        const UvMap uvMap = [ankle](const Vector3& p, bool) {
            // The ankle gets (0.35, 0.77). The sole, 7 cm below it, would be at 1, the texture's
            // very edge, so it is held at 0.98.
            return Vector2{(p.z - ankle.z + 0.14f) / 0.4f, std::min(0.98f, 1 - (p.y - ankle.y + 0.07f) / 0.3f)};
        };
        const Field upper = Union({Cone(at(-0.035f, -0.03f), at(-0.04f, 0.07f), 0.054f, 0.056f),
                                   Cone(at(-0.04f, 0.07f), at(-0.045f, 0.155f), 0.056f, 0.046f),
                                   Cone(at(-0.02f, 0.05f), at(0.03f, 0.012f), 0.04f, 0.04f),
                                   Cone(at(-0.02f, -0.008f), at(0.06f, -0.006f), 0.048f, 0.055f)},
                                  0.025f);
        // The cones reach lower than 7 cm, and cutting them there makes the sole flat. The upper
        // cut makes the opening for the sock. The front of the shoe follows the toe bone, so it
        // can bend on tiptoe.
        pieces.push_back({Between(upper, at(-0.07f, 0), at(0.062f, 0), 0.012f),
                          ChainWeights({b.foot, b.toe}, 0.03f),
                          at(0, 0.06f),
                          {0.12f, 0.12f, 0.2f},
                          220,
                          uvMap,
                          0.009f});
        const Vector3 rim = In(b.calf, 0, -0.23f, 0);
        // The sock starts 8 cm above the lower end of the skin's calf and covers it. Its end is
        // hidden in the shoe.
        const Field sock = Cone(rim, In(b.calf, 0, -0.42f, 0), 0.05f * m_physique.limbs + 0.003f, 0.038f);
        pieces.push_back({Intersection(sock, HalfSpace(rim, rim - ankle), 0.008f),
                          ChainWeights({b.calf}, 0),
                          (rim + ankle) * 0.5f,
                          {0.12f, 0.18f, 0.12f},
                          70,
                          [uvMap](const Vector3& p, bool) {
                              // Takes only the height from the shoe's mapping and a fixed column
                              // near the left edge, so the sock has rings but no pattern around
                              // it.
                              return Vector2{0.04f, uvMap(p, false).y};
                          }});
    }
    return Make(pieces);
}

// --- accessories

std::shared_ptr<Mesh> PlayerShapes::AroundArm(int side, const Vector3& from, const Vector3& to, float thickness,
                                              size_t triangles) const {
    // Grows the arm itself and cuts out a section, so bands follow its shape on every body. `from`
    // is where the texture's top lies. `side` must be the arm on which both points are.
    return Make({OnArm(side, Between(Grown(Arm(side), thickness), from, to, 0.008f), triangles, Along(from, to))});
}

std::shared_ptr<Mesh> PlayerShapes::ArmSleeve() const {
    // The thinnest layer on the arm, so that a wristband or an elbow pad can be worn over it.
    return AroundArm(1, In(Bone::RUpperArm, 0, -0.13f, 0), In(Bone::RForearm, 0, -0.22f, 0), 0.008f, 260);
}

std::shared_ptr<Mesh> PlayerShapes::Wristband() const {
    return AroundArm(1, In(Bone::RForearm, 0, -0.15f, 0), In(Bone::RForearm, 0, -0.23f, 0), 0.013f, 100);
}

std::shared_ptr<Mesh> PlayerShapes::ElbowPad() const {
    return AroundArm(1, In(Bone::RForearm, 0, 0.01f, 0), In(Bone::RForearm, 0, -0.12f, 0), 0.014f, 120);
}

std::shared_ptr<Mesh> PlayerShapes::Armband() const {
    // At 2.5 cm it is thick enough to lie over a shirt's sleeve, whose hem at 0.17 is below the
    // middle of the band.
    return AroundArm(-1, In(Bone::LUpperArm, 0, -0.13f, 0), In(Bone::LUpperArm, 0, -0.21f, 0), 0.025f, 100);
}

// Makes a chain or scarf that lies on the shoulders, with a pendant on the chest. The larger `drop` is, the lower it
// hangs.
std::shared_ptr<Mesh> PlayerShapes::AroundNeck(float drop, float radius, const Vector3& pendant) const {
    constexpr int kLinks = 16;
    // The first 12 mm are the thickness of a top, so the links lie on the cloth. Only half of the
    // radius is added, which lets them sink in a little instead of floating.
    const Field cloth = Grown(Torso(), 0.012f + radius / 2);
    const auto link = [&](int index) {
        // Index 0 is at the front, where `front` is 1, and it falls to 0 at the back. Link 16
        // comes back to link 0, which closes the ring.
        const float angle = 2 * kPi * static_cast<float>(index) / kLinks, front = (1 + std::cos(angle)) / 2;
        // Less rise means that the path leaves the body lower. At the front the rise is 0.15 for a
        // `drop` of 0.85, and 0.55 for 0.45. At the back it is 1 for both, so only the front
        // hangs.
        const Vector3 way =
            Normalized(Vector3{0.62f * std::sin(angle), 1 - drop * front * front, std::cos(angle) * 0.62f});
        // Starts inside the torso and moves out in steps of 2 mm until it has passed the cloth.
        // The start must be inside, or the link would stay there.
        Vector3 place = In(Bone::Neck, 0, -0.09f, -0.01f);
        while (cloth(place) < 0) place += way * 0.002f;
        return place;
    };
    std::vector<Field> links;
    for (int i = 0; i < kLinks; ++i) links.push_back(Cone(link(i), link(i + 1), radius, radius));
    // Lowered by less than the pendant's half height, so that its upper end still touches the
    // chain.
    const Vector3 hanging = link(0) + Vector3{0, -pendant.y * 0.7f, 0.014f};
    return Make({{Union(std::move(links), 0), TrunkWeights(), At(Bone::Neck), Vector3::one * 0.22f, 220,
                  ConstantUv(kMainSpot), 0.007f},
                 {Ellipsoid(hanging, pendant), TrunkWeights(), hanging, Vector3::one * 0.08f, 50, ConstantUv(kMainSpot),
                  0.006f}});
}

std::shared_ptr<Mesh> PlayerShapes::Necklace() const {
    return AroundNeck(0.85f, 0.009f, {0.026f, 0.026f, 0.012f});
}

std::shared_ptr<Mesh> PlayerShapes::Scarf() const {
    return AroundNeck(0.45f, 0.02f, {0.034f, 0.04f, 0.018f});
}

std::shared_ptr<Mesh> PlayerShapes::Kitbag() const {
    // The bag's axis moves back with the chest, so it clears the back of larger bodies. For a
    // chest of 1 it is 0.19 behind the bone, about 10 cm more than the torso's depth.
    const float behind = -0.11f * m_physique.chest - 0.08f;
    const Vector3 top = In(Bone::Spine2, 0.07f, 0.1f, behind), bottom = In(Bone::Spine2, -0.07f, -0.26f, behind);
    const Field bag = Union({Between(Cone(top, bottom, 0.09f, 0.105f), top, bottom, 0.06f), Ball(top, 0.035f)}, 0.02f);
    // The direction across the strap, and half its width: 1.6 cm. The strap runs at right angles
    // to it, from the right shoulder down to the left hip, like the bag.
    const Vector3 across = Normalized(Vector3{0.8f, -0.6f, 0}) * 0.016f, chest = In(Bone::Spine2, 0, 0.01f, 0);
    // A slice of the enlarged torso is a loop around the whole body. At 3 cm it lies above a top.
    const Field strap = Between(Grown(Torso(), 0.03f), chest - across, chest + across, 0.006f);
    // Bag and strap follow one bone, so they stay rigid and don't come apart when the back bends.
    const BoneWeights back = ChainWeights({Bone::Spine2}, 0);
    return Make({{bag, back, (top + bottom) * 0.5f, {0.22f, 0.3f, 0.14f}, 220, Along(top, bottom)},
                 {strap, back, chest, {0.3f, 0.32f, 0.24f}, 160, ConstantUv(kTrimSpot), 0.009f}});
}

// Each call uses a new FigureMesh, since that keeps the mesh and its list of bones as fields.
std::shared_ptr<Mesh> PlayerShapes::Make(const std::vector<Piece>& pieces) const {
    return FigureMesh(m_stance).Make(pieces);
}

}  // namespace hc
