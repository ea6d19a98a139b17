#include "tools/dataforge/figures/PlayerShapes.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "tools/dataforge/figures/ToStage.h"

namespace hc {

using namespace sculpt;
using pose::Bone;

namespace {

// Sculpted with the arms a little away from the body, so that nothing grows together.
pose::Figure Stance(const pose::Body& body) {
    pose::Pose stance;
    const auto set = [&](pose::Channel channel, std::initializer_list<double> values) {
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
const SideBones& BonesOf(int side) {
    return side > 0 ? kRight : kLeft;
}

// Where the pictures of clothes hold the plain colours of sleeves and shoes, and of soles and socks.
constexpr Vector2 kUpperSpot = {0.5f, 0.02f};
constexpr Vector2 kLowerSpot = {0.5f, 0.98f};

float Smooth(float from, float to, float value) {
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

}  // namespace

PlayerShapes::PlayerShapes(const Build& build) : m_build(build), m_stance(Stance(*build.body)) {}

Vector3 PlayerShapes::In(Bone bone, float x, float y, float z) const {
    const pose::BonePlace& place = m_stance[bone];
    return ToStage(place.position + place.rotation * pose::Vec{x, y, z});
}

// --- what moves with what

Holds PlayerShapes::Chain(std::vector<Bone> bones, float softness) const {
    // Where two bones meet, and the way from the middle of the one to that of the other.
    struct Joint {
        Vector3 place, way;
    };
    std::vector<Joint> joints;
    const auto middle = [this](Bone bone) { return In(bone, 0, bone <= Bone::HeadNub ? 0.06f : -0.2f, 0); };
    for (size_t i = 1; i < bones.size(); ++i) {
        const bool isUpwards = BoneParent(bones[i - 1]) == bones[i];
        joints.push_back({At(bones[isUpwards ? i - 1 : i]), Normalized(middle(bones[i]) - middle(bones[i - 1]))});
    }
    return [=](const Vector3& p) {
        std::vector<Hold> holds = {{bones[0], 1}};
        for (size_t i = 1; i < bones.size(); ++i) {
            const Joint& joint = joints[i - 1];
            const float beyond = Smooth(-softness, softness, Dot(p - joint.place, joint.way));
            const float whole = holds.back().weight;
            holds.back().weight = whole * (1 - beyond);
            holds.push_back({bones[i], whole * beyond});
        }
        return holds;
    };
}

Holds PlayerShapes::BothLegs(std::vector<Bone> right, std::vector<Bone> left) const {
    constexpr float kSoftness = 0.06f, kMiddle = 0.025f;
    return [right = Chain(std::move(right), kSoftness), left = Chain(std::move(left), kSoftness)](const Vector3& p) {
        const float share = Smooth(-kMiddle, kMiddle, p.x);
        std::vector<Hold> holds = right(p);
        for (Hold& hold : holds) hold.weight *= share;
        for (const Hold& hold : left(p)) holds.push_back({hold.bone, hold.weight * (1 - share)});
        return holds;
    };
}

// --- the body

Field PlayerShapes::Torso() const {
    const float chest = m_build.chest, waist = m_build.waist, hips = m_build.hips;
    // Ribs, waist and hips: each a roll from side to side.
    const auto roll = [this](Bone bone, float height, float halfWidth, float radius) {
        return Cone(In(bone, -halfWidth, height, 0), In(bone, halfWidth, height, 0), radius, radius);
    };
    const Field upper = Join({roll(Bone::Spine2, 0.03f, 0.078f * chest, 0.11f * chest),
                              roll(Bone::Spine1, 0, 0.068f * (chest + waist) / 2, 0.11f * (chest + waist) / 2),
                              roll(Bone::Spine, 0, 0.062f * waist, 0.108f * waist),
                              roll(Bone::Pelvis, -0.02f, 0.062f * hips, 0.112f * hips)},
                             0.08f);
    const Field flat = Stretched(upper, At(Bone::Spine1), {1, 1, 0.84f});
    const Field shoulders =
        Join({Cone(In(Bone::Neck, 0, -0.03f, -0.01f), In(Bone::RUpperArm, 0, -0.005f, 0), 0.058f, 0.052f),
              Cone(In(Bone::Neck, 0, -0.03f, -0.01f), In(Bone::LUpperArm, 0, -0.005f, 0), 0.058f, 0.052f)},
             0.02f);
    return Join({flat, shoulders}, 0.06f);
}

Field PlayerShapes::Arm(int side) const {
    const SideBones& b = BonesOf(side);
    const float g = m_build.limbs;
    const auto length = static_cast<float>(m_build.body->arms);
    const Field upper = Limb(In(b.upperArm, 0, -0.01f, 0), In(b.upperArm, 0, -0.27f * length, 0),
                             {0.056f * g, 0.052f * g, 0.047f * g, 0.038f * g});
    const Field fore = Limb(In(b.forearm, 0, 0, 0), In(b.forearm, 0, -0.245f * length, 0),
                            {0.038f * g, 0.042f * g, 0.034f * g, 0.027f * g});
    return Join({upper, fore}, 0.025f);
}

Piece PlayerShapes::Hand(int side) const {
    const Bone hand = BonesOf(side).hand;
    const auto s = static_cast<float>(side);  // palms look against it
    const float big = 1.12f * std::sqrt(m_build.limbs);
    const auto at = [&](float x, float y, float z) { return In(hand, s * x * big, y * big, z * big); };
    const Field palm = Join({Cone(at(0, -0.045f, 0.016f), at(0, -0.085f, 0.024f), 0.026f * big, 0.02f * big),
                             Cone(at(0, -0.045f, -0.014f), at(0, -0.085f, -0.022f), 0.026f * big, 0.019f * big)},
                            0.02f);
    std::vector<Field> parts = {palm, Cone(at(0, 0.02f, 0), at(0, -0.04f, 0), 0.028f * big, 0.027f * big)};
    constexpr std::array<float, 4> kReach = {-0.165f, -0.176f, -0.17f, -0.15f};
    for (size_t finger = 0; finger < kReach.size(); ++finger) {
        const float z = 0.032f - 0.021f * static_cast<float>(finger);
        const Vector3 knuckle = at(0.002f, -0.09f, z), middle = at(-0.004f, -0.125f, z * 1.12f);
        const Vector3 tip = at(-0.02f, kReach[finger], z * 1.2f);
        parts.push_back(
            Join({Cone(knuckle, middle, 0.0115f * big, 0.0108f * big), Cone(middle, tip, 0.0108f * big, 0.0095f * big)},
                 0.004f));
    }
    parts.push_back(Join({Cone(at(0, -0.03f, 0.03f), at(-0.008f, -0.065f, 0.055f), 0.0155f * big, 0.0125f * big),
                          Cone(at(-0.008f, -0.065f, 0.055f), at(-0.014f, -0.1f, 0.066f), 0.0125f * big, 0.0105f * big)},
                         0.004f));
    const Vector3 middle = at(0, -0.08f, 0);
    return {.body = Join(std::move(parts), 0.009f),
            .holds = Chain({hand}, 0),
            .low = middle - Vector3::one * 0.15f,
            .high = middle + Vector3::one * 0.15f,
            .cell = 0.01f};
}

std::shared_ptr<Mesh> PlayerShapes::Skin() const {
    std::vector<Piece> pieces;
    const float g = m_build.limbs;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        const Vector3 shoulder = At(b.upperArm), wrist = At(b.hand);
        const Vector3 middle = (shoulder + wrist) * 0.5f;
        pieces.push_back({.body = Arm(side),
                          .holds = Chain({b.upperArm, b.forearm}, 0.035f),
                          .low = middle - Vector3{0.3f, 0.36f, 0.14f},
                          .high = middle + Vector3{0.3f, 0.36f, 0.14f}});
        pieces.push_back(Hand(side));

        const Vector3 knee = At(b.calf);
        const Field leg = Join(
            {Limb(In(b.thigh, 0, -0.12f, 0), In(b.thigh, 0, -0.43f, 0),
                  {0.078f * g, 0.072f * g, 0.062f * g, 0.052f * g}),
             Limb(In(b.calf, 0, 0, 0), In(b.calf, 0, -0.36f, 0), {0.051f * g, 0.055f * g, 0.046f * g, 0.035f * g})},
            0.02f);
        pieces.push_back({.body = leg,
                          .holds = Chain({b.thigh, b.calf}, 0.05f),
                          .low = knee - Vector3{0.14f, 0.44f, 0.14f},
                          .high = knee + Vector3{0.14f, 0.34f, 0.14f}});
    }
    // The chest, as far as a jersey may show it.
    const Vector3 chest = At(Bone::Spine2);
    pieces.push_back({.body = Join({Common(Grown(Torso(), -0.022f), Below(At(Bone::Spine1), {0, -1, 0}), 0.02f),
                                    Cone(In(Bone::Neck, 0, -0.02f, -0.004f), In(Bone::Head, 0, 0.04f, 0.004f),
                                         0.056f * g, 0.052f * g)},
                                   0.03f),
                      .holds = Chain({Bone::Spine1, Bone::Spine2, Bone::Neck, Bone::Head}, 0.05f),
                      .low = chest - Vector3{0.3f, 0.2f, 0.2f},
                      .high = chest + Vector3{0.3f, 0.36f, 0.2f},
                      .cell = 0.022f});
    return Make(pieces);
}

// --- clothes

Piece PlayerShapes::ShirtBody(bool hasSleeves) const {
    const Vector3 hips = At(Bone::Pelvis), neck = At(Bone::Neck);
    // It hangs loose from the chest on.
    const float wide = 0.112f * std::max(m_build.hips, m_build.waist) + 0.016f;
    const Field skirt = Stretched(Cone(hips + Vector3{-0.07f * m_build.hips, -0.06f, 0},
                                       hips + Vector3{0.07f * m_build.hips, -0.06f, 0}, wide, wide),
                                  hips, {1, 1, 0.92f});
    Field cloth = Join({Grown(Torso(), 0.013f), skirt}, 0.08f);
    cloth = Common(cloth, Below(hips + Vector3{0, -0.085f, 0}, {0, -1, 0}), 0.034f);
    const Field collar =
        Join({Ball(neck + Vector3{0, 0.028f, 0.03f}, 0.078f), Ball(neck + Vector3{0, 0.07f, -0.01f}, 0.085f)}, 0.03f);
    cloth = Without(cloth, collar, 0.03f);
    if (!hasSleeves) {
        for (const int side : kSides) {
            const Vector3 shoulder = At(BonesOf(side).upperArm), out = Vector3::right * static_cast<float>(side);
            cloth = Without(cloth, Cone(shoulder + out * 0.02f, shoulder + out * 0.2f, 0.066f, 0.13f), 0.03f);
        }
    }
    return {.body = cloth,
            .holds = Chain({Bone::Pelvis, Bone::Spine, Bone::Spine1, Bone::Spine2}, 0.055f),
            .low = hips - Vector3{0.33f, 0.14f, 0.24f},
            .high = neck + Vector3{0.33f, 0.14f, 0.24f},
            .cell = 0.02f,
            .pictureLow = {-0.3f, hips.y - 0.1f},
            .pictureHigh = {0.3f, neck.y + 0.06f}};
}

Piece PlayerShapes::Sleeve(int side, float length) const {
    const Bone arm = BonesOf(side).upperArm;
    const float g = m_build.limbs;
    const Field cloth =
        Common(Join({Ball(In(arm, 0, -0.015f, 0), 0.072f * g),
                     Cone(In(arm, 0, -0.03f, 0), In(arm, 0, -length - 0.05f, 0), 0.066f * g, 0.071f * g)},
                    0.03f),
               Below(In(arm, 0, -length, 0), In(arm, 0, -1, 0) - At(arm)), 0.03f);
    const Vector3 middle = In(arm, 0, -length / 2, 0);
    return {.body = cloth,
            .holds = Chain({arm}, 0),
            .low = middle - Vector3::one * 0.2f,
            .high = middle + Vector3::one * 0.2f,
            .cell = 0.02f,
            .spot = kUpperSpot};
}

std::shared_ptr<Mesh> PlayerShapes::Jersey() const {
    return Make({ShirtBody(false)});
}

std::shared_ptr<Mesh> PlayerShapes::Shirt() const {
    return Make({ShirtBody(true), Sleeve(1, 0.13f), Sleeve(-1, 0.13f)});
}

// Around the hips, and as far down the legs.
Field PlayerShapes::Trunks(float length, float width) const {
    const float hips = m_build.hips, g = m_build.limbs;
    std::vector<Field> legs;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        const float thigh = std::min(length, 0.43f);
        std::vector<Field> leg = {
            Cone(In(b.thigh, 0, -0.02f, 0), In(b.thigh, 0, -thigh - 0.05f, 0), 0.097f * g, width * g)};
        if (length > 0.43f) {
            leg = {Cone(In(b.thigh, 0, -0.02f, 0), In(b.thigh, 0, -0.43f, 0), 0.095f * g, 0.07f * g),
                   Cone(In(b.calf, 0, 0, 0), In(b.calf, 0, 0.43f - length - 0.03f, 0), 0.07f * g, width * g)};
        }
        const Bone last = length > 0.43f ? b.calf : b.thigh;
        const float end = length > 0.43f ? length - 0.43f : length;
        legs.push_back(Common(Join(leg, 0.04f), Below(In(last, 0, -end, 0), In(last, 0, -1, 0) - At(last)), 0.034f));
    }
    const Field seat = Stretched(
        Cone(In(Bone::Pelvis, -0.06f * hips, 0, 0), In(Bone::Pelvis, 0.06f * hips, 0, 0), 0.112f * hips, 0.112f * hips),
        At(Bone::Pelvis), {1, 1, 0.92f});
    return Common(Join({legs[0], legs[1], seat}, 0.03f), Below(In(Bone::Pelvis, 0, 0.06f, 0), {0, 1, 0}), 0.02f);
}

std::shared_ptr<Mesh> PlayerShapes::Shorts() const {
    const Vector3 hips = At(Bone::Pelvis);
    return Make(
        {{.body = Trunks(0.36f, 0.1f),
          .holds = BothLegs({Bone::Spine, Bone::Pelvis, Bone::RThigh}, {Bone::Spine, Bone::Pelvis, Bone::LThigh}),
          .low = hips - Vector3{0.34f, 0.5f, 0.24f},
          .high = hips + Vector3{0.34f, 0.14f, 0.24f},
          .cell = 0.021f,
          .pictureLow = {-0.3f, hips.y - 0.42f},
          .pictureHigh = {0.3f, hips.y + 0.08f}}});
}

std::shared_ptr<Mesh> PlayerShapes::Trousers() const {
    const Vector3 hips = At(Bone::Pelvis);
    return Make({{.body = Trunks(0.77f, 0.056f),
                  .holds = BothLegs({Bone::Spine, Bone::Pelvis, Bone::RThigh, Bone::RCalf},
                                    {Bone::Spine, Bone::Pelvis, Bone::LThigh, Bone::LCalf}),
                  .low = hips - Vector3{0.34f, 0.9f, 0.24f},
                  .high = hips + Vector3{0.34f, 0.14f, 0.24f},
                  .cell = 0.021f,
                  .pictureLow = {-0.3f, hips.y - 0.86f},
                  .pictureHigh = {0.3f, hips.y + 0.08f}}});
}

std::shared_ptr<Mesh> PlayerShapes::Shoes() const {
    std::vector<Piece> pieces;
    for (const int side : kSides) {
        const SideBones& b = BonesOf(side);
        const auto s = static_cast<float>(side);
        const auto at = [&](float x, float y, float z) { return In(b.foot, s * x, y, z); };
        const Vector3 ankle = At(b.foot);
        const Field floor = Below(ankle + Vector3{0, -0.07f, 0}, {0, -1, 0});
        const Field upper = Join({Cone(at(0, -0.03f, -0.035f), at(0.002f, -0.036f, 0.06f), 0.048f, 0.05f),
                                  Cone(at(0.002f, -0.036f, 0.06f), at(0, -0.046f, 0.155f), 0.052f, 0.04f),
                                  Cone(at(0, -0.02f, -0.008f), at(0, 0.035f, -0.004f), 0.05f, 0.05f)},
                                 0.035f);
        // It ends within the sole.
        const Field inSole = Below(ankle + Vector3{0, -0.054f, 0}, {0, -1, 0});
        const Field hole = Ball(at(0, 0.075f, -0.002f), 0.045f);
        const Field sole = Join({Cone(at(0, -0.055f, -0.045f), at(0.004f, -0.055f, 0.06f), 0.05f, 0.053f),
                                 Cone(at(0.004f, -0.055f, 0.06f), at(0, -0.055f, 0.165f), 0.056f, 0.042f)},
                                0.02f);
        const Field slab =
            Common(Common(sole, Below(ankle + Vector3{0, -0.044f, 0}, {0, 1, 0}), 0.008f), floor, 0.008f);
        const Holds foot = Chain({b.foot, b.toe}, 0.03f);
        const Vector3 low = ankle - Vector3{0.1f, 0.1f, 0.13f}, high = ankle + Vector3{0.1f, 0.12f, 0.25f};
        pieces.push_back({.body = Common(Without(upper, hole, 0.01f), inSole, 0.01f),
                          .holds = foot,
                          .low = low,
                          .high = high,
                          .cell = 0.016f,
                          .spot = kUpperSpot});
        pieces.push_back({.body = slab, .holds = foot, .low = low, .high = high, .cell = 0.016f, .spot = kLowerSpot});
        // The sock goes with the leg, and keeps the shoe's rim closed.
        pieces.push_back({.body = Common(Cone(In(b.calf, 0, -0.3f, 0), In(b.calf, 0, -0.43f, 0), 0.043f * m_build.limbs,
                                              0.04f * m_build.limbs),
                                         Below(In(b.calf, 0, -0.31f, 0), At(b.calf) - In(b.calf, 0, -1, 0)), 0.006f),
                          .holds = Chain({b.calf}, 0),
                          .low = ankle - Vector3{0.1f, 0.1f, 0.1f},
                          .high = ankle + Vector3{0.1f, 0.2f, 0.1f},
                          .cell = 0.017f,
                          .spot = kLowerSpot});
    }
    return Make(pieces);
}

// --- the head

namespace {

// Heads are a little large, so that faces can be read from afar.
constexpr float kHeadSize = 1.1f;

}  // namespace

Field PlayerShapes::Skull() const {
    const float jaw = m_build.jaw;
    return Join({Egg(In(Bone::Head, 0, 0.145f, -0.004f), {0.128f, 0.132f, 0.136f}),
                 Egg(In(Bone::Head, 0, 0.075f, 0.022f), {0.1f * jaw, 0.1f, 0.104f})},
                0.05f);
}

Piece PlayerShapes::OnHead(Field body, float cell) const {
    const Vector3 head = At(Bone::Head);
    return {.body = Stretched(std::move(body), head, Vector3::one * kHeadSize),
            .holds = Chain({Bone::Head}, 0),
            .low = head - Vector3{0.26f, 0.1f, 0.28f},
            .high = head + Vector3{0.26f, 0.42f, 0.28f},
            .cell = cell};
}

std::shared_ptr<Mesh> PlayerShapes::Head() const {
    std::vector<Field> parts = {Skull(), Egg(In(Bone::Head, 0, 0.088f, 0.132f), {0.016f, 0.015f, 0.016f})};
    for (const int side : kSides) {
        parts.push_back(
            Egg(In(Bone::Head, 0.128f * static_cast<float>(side), 0.1f, -0.008f), {0.015f, 0.031f, 0.021f}));
    }
    Piece head = OnHead(Join(std::move(parts), 0.014f), 0.015f);
    const float height = At(Bone::Head).y;
    head.pictureLow = {-0.16f * kHeadSize, height - 0.04f * kHeadSize};
    head.pictureHigh = {0.16f * kHeadSize, height + 0.28f * kHeadSize};
    return Make({head});
}

std::shared_ptr<Mesh> PlayerShapes::Hair(HairStyle style) const {
    const auto at = [this](float x, float y, float z) { return In(Bone::Head, x, y, z); };
    // Above a line from the forehead to the neck, and behind the ears.
    const Field above = Below(at(0, 0.216f, 0.128f), {0, -0.9f, 0.62f});
    const Field behind = Below(at(0, 0.03f, -0.02f), {0, -0.8f, 0.9f});
    // How high the skull is there, seen from the front.
    const auto crown = [](float x) { return 0.145f + 0.132f * std::sqrt(std::max(0.0f, 1 - x * x / (0.13f * 0.13f))); };
    std::vector<Field> locks = {Common(Grown(Skull(), 0.011f), Join({above, behind}, 0.03f), 0.012f)};
    switch (style) {
        case HairStyle::Short:
            // Combed from the left, with a wave over the forehead.
            for (int i = 0; i < 7; ++i) {
                const float x = -0.085f + 0.026f * static_cast<float>(i);
                const float high = std::min(0.262f, crown(x) - 0.006f);
                const Vector3 top = at(x + 0.012f, high, 0.045f);
                locks.push_back(Limb(at(x - 0.01f, high - 0.03f, -0.07f), top, {0.018f, 0.03f, 0.031f}));
                locks.push_back(Limb(top, at(x + 0.035f, high - 0.04f, 0.122f), {0.031f, 0.027f, 0.011f}));
            }
            return Make({OnHead(Join(std::move(locks), 0.011f), 0.014f)});
        case HairStyle::Curls:
            // Scattered evenly over the crown.
            for (int i = 0; i < 46; ++i) {
                const float height = 1 - 1.15f * (static_cast<float>(i) + 0.5f) / 46;
                const float around = 2.39996f * static_cast<float>(i);
                const float out = std::sqrt(std::max(0.0f, 1 - height * height));
                const Vector3 way = {out * std::cos(around), height, out * std::sin(around)};
                if (way.z > 0.35f && way.y < 0.5f) continue;
                locks.push_back(Ball(at(way.x * 0.128f, 0.155f + way.y * 0.128f, -0.012f + way.z * 0.132f), 0.031f));
            }
            return Make({OnHead(Join(std::move(locks), 0.012f), 0.015f)});
        case HairStyle::Tied:
            // Parted on one side, and drawn back to a knot from which a braid can hang.
            for (const float side : {1.0f, -1.0f}) {
                for (int i = 0; i < 4; ++i) {
                    const float x = 0.025f + side * (0.016f + 0.03f * static_cast<float>(i));
                    const float high = crown(x) - 0.008f;
                    const Vector3 temple =
                        at(x + side * 0.016f, high - 0.052f - 0.006f * static_cast<float>(i), 0.118f);
                    locks.push_back(Limb(temple, at(x, high, 0.03f), {0.011f, 0.023f, 0.024f}));
                    locks.push_back(Limb(at(x, high, 0.03f), at(x * 0.4f, 0.235f, -0.115f), {0.022f, 0.022f, 0.016f}));
                }
            }
            locks.push_back(Ball(at(0, 0.225f, -0.145f), 0.036f));
            return Make({OnHead(Join(std::move(locks), 0.005f), 0.0125f)});
    }
    return nullptr;
}

std::shared_ptr<Mesh> PlayerShapes::Make(std::vector<Piece> pieces) const {
    FigureMesh mesh(m_stance);
    for (Piece& piece : pieces) {
        piece.cell *= m_build.coarseness;
        mesh.Add(piece);
    }
    return mesh.Finish();
}

}  // namespace hc
