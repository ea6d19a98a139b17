#include "tools/dataforge/pose/Skeleton.h"

#include <algorithm>
#include <cmath>

namespace hc::pose {

namespace {

// Lengths in the skeleton Body::normal, in metres. It belongs to a player who is 1.75 m tall.
constexpr double HIP_HEIGHT = 0.92;
constexpr double HIP_SIDE = 0.09;
constexpr double THIGH = 0.43;
constexpr double CALF = 0.43;
constexpr double ANKLE_HEIGHT = 0.07;
constexpr double FOOT = 0.13;  // from the ankle to the ball of the foot
constexpr double SPINE = 0.09, SPINE1 = 0.12, SPINE2 = 0.13, NECK = 0.16, HEAD = 0.09, SKULL = 0.22;
constexpr double SHOULDER_SIDE = 0.18;
constexpr double UPPER_ARM = 0.28;
constexpr double FOREARM = 0.25;
constexpr double JOINT_CLEARANCE = 0.04;  // least height of a joint above the floor
constexpr double PALM = 0.09;             // from the wrist to the middle of the palm

struct BoneInfo {
    std::string_view name;
    Bone parent;
};

constexpr BoneInfo BONE_INFOS[BONES] = {
    {"root", Bone::Root},
    {"ball", Bone::Root},
    {"Bip001", Bone::Root},
    {"Bip001 Pelvis", Bone::Body},
    {"Bip001 Spine", Bone::Pelvis},
    {"Bip001 Spine1", Bone::Spine},
    {"Bip001 Spine2", Bone::Spine1},
    {"Bip001 Neck", Bone::Spine2},
    {"Bip001 Head", Bone::Neck},
    {"Bip001 HeadNub", Bone::Head},
    {"Bip001 R Clavicle", Bone::Neck},
    {"Bip001 R UpperArm", Bone::RClavicle},
    {"Bip001 R Forearm", Bone::RUpperArm},
    {"Bip001 R Hand", Bone::RForearm},
    {"Bip001 L Clavicle", Bone::Neck},
    {"Bip001 L UpperArm", Bone::LClavicle},
    {"Bip001 L Forearm", Bone::LUpperArm},
    {"Bip001 L Hand", Bone::LForearm},
    {"Bip001 R Thigh", Bone::Pelvis},
    {"Bip001 R Calf", Bone::RThigh},
    {"Bip001 R Foot", Bone::RCalf},
    {"Bip001 R Toe0", Bone::RFoot},
    {"Bip001 L Thigh", Bone::Pelvis},
    {"Bip001 L Calf", Bone::LThigh},
    {"Bip001 L Foot", Bone::LCalf},
    {"Bip001 L Toe0", Bone::LFoot},
    {"Bip001 Prop1", Bone::Body},
};

struct Limb {
    Vec joint;   // elbow or knee
    Vec end;     // wrist or ankle: at the target, or if the limb can't reach that, as near to it as possible
    Vec bendTo;  // direction in which the joint points
};

// Returns `bendTo`, the direction in which a joint points, turned upwards around the limb as far as necessary to keep
// the joint off the floor.
Vec AboveFloor(Vec middle, double beside, Vec direction, Vec bendTo) {
    if (middle.y + bendTo.y * beside >= JOINT_CLEARANCE) return bendTo;
    const Vec highest = Beside({0, 1, 0}, direction, bendTo);
    const double rise = std::clamp((JOINT_CLEARANCE - middle.y) / std::max(1e-6, beside * highest.y), -1.0, 1.0);
    const Vec level = Cross(direction, highest);
    const double side = Dot(bendTo, level) < 0 ? -1 : 1;
    return highest * rise + level * (side * std::sqrt(1 - rise * rise));
}

// Two-bone inverse kinematics: places a limb with bones of the lengths `first` and `second` from `start` to `target`,
// with its joint towards `bend`.
Limb Reach(Vec start, Vec target, double first, double second, Vec bend) {
    const Vec way = target - start;
    const Vec direction = Normalized(way, {0, -1, 0});
    const double longest = (first + second) * 0.999;
    const double shortest = std::abs(first - second) + 0.05;
    const double distance = std::clamp(Length(way), shortest, longest);
    const double along = (first * first - second * second + distance * distance) / (2 * distance);
    const double beside = std::sqrt(std::max(0.0, first * first - along * along));
    const Vec middle = start + direction * along;
    const Vec bendTo = AboveFloor(middle, beside, direction, Beside(bend, direction, {0, 0, 1}));
    return {middle + bendTo * beside, start + direction * distance, bendTo};
}

struct Side {
    double sign;  // +1 right, -1 left
    Channel hand, palm, elbow, foot, toes;
    Bone clavicle, upperArm, forearm, handBone, thigh, calf, footBone, toe;
};

constexpr Side SIDES[] = {
    {1, Channel::RHand, Channel::RPalm, Channel::RElbow, Channel::RFoot, Channel::RToes, Bone::RClavicle,
     Bone::RUpperArm, Bone::RForearm, Bone::RHand, Bone::RThigh, Bone::RCalf, Bone::RFoot, Bone::RToe},
    {-1, Channel::LHand, Channel::LPalm, Channel::LElbow, Channel::LFoot, Channel::LToes, Bone::LClavicle,
     Bone::LUpperArm, Bone::LForearm, Bone::LHand, Bone::LThigh, Bone::LCalf, Bone::LFoot, Bone::LToe},
};

void PoseTorso(const Pose& pose, const Body& body, Figure& figure) {
    const Vec hips = pose.At(Channel::Hips) + Vec{0, HIP_HEIGHT + pose.lift, 0};
    const Vec tilt = pose.At(Channel::Tilt), spine = pose.At(Channel::Spine), head = pose.At(Channel::Head);
    const Rotation bend = Rotation::Angles(spine.x / 3, spine.y / 3, spine.z / 3);
    const Rotation nod = Rotation::Angles(head.x / 2, head.y / 2, head.z / 2);

    BoneTransform place{hips, Rotation::Angles(tilt.x, tilt.y, tilt.z)};
    figure[Bone::Body] = figure[Bone::Pelvis] = place;
    const auto next = [&](Bone bone, double length, const Rotation& turn) {
        place.position = place.position + place.rotation * Vec{0, length, 0};
        place.rotation = place.rotation * turn;
        figure[bone] = place;
    };
    next(Bone::Spine, SPINE, bend);
    next(Bone::Spine1, SPINE1, bend);
    next(Bone::Spine2, SPINE2, bend);
    next(Bone::Neck, NECK, nod);
    next(Bone::Head, HEAD, nod);
    next(Bone::HeadNub, SKULL, {});
}

void PoseArm(const Pose& pose, const Body& body, const Side& side, Figure& figure) {
    const Rotation& chest = figure[Bone::Spine2].rotation;
    const Vec middle = figure[Bone::Neck].position - chest.up * 0.03;
    const Rotation facing = Rotation::Heading(pose(Channel::Tilt, 2) + pose(Channel::Spine, 2));
    const Vec outwards = facing.right * side.sign;
    Vec target = middle + facing * (pose.At(side.hand) * body.arms);
    target.y = std::max(target.y, JOINT_CLEARANCE);

    // The shoulder moves a little towards a raised hand.
    Vec shoulder = middle + chest.right * (side.sign * SHOULDER_SIDE * body.shoulders);
    const Vec reach = Normalized(target - shoulder, {0, -1, 0});
    const double raised = std::clamp(reach.y, 0.0, 1.0);
    shoulder = shoulder + reach * (0.06 * raised);

    // An elbow hangs down, back and a little out; over the head it points forward.
    const Vec hanging = outwards * 0.45 + Vec{0, -1, 0} - facing.forward * 0.45;
    const Vec overhead = outwards * 0.6 + facing.forward;
    const Vec natural = Beside(hanging * (1 - raised) + overhead * raised, reach, outwards);
    const double raise = pose(side.elbow, 0) * side.sign;
    const Vec bend = natural * Cos(raise) + Cross(reach, natural) * Sin(raise);
    const Limb arm = Reach(shoulder, target, UPPER_ARM * body.arms, FOREARM * body.arms, bend);

    const Vec upper = Normalized(shoulder - arm.joint, {0, 1, 0});
    const Vec fore = Normalized(arm.joint - arm.end, {0, 1, 0});
    figure[side.clavicle] = {middle, chest};
    figure[side.upperArm] = {shoulder, Rotation::Towards(upper, -arm.bendTo, facing.forward)};
    figure[side.forearm] = {arm.joint, Rotation::Towards(fore, -arm.bendTo, facing.forward)};

    // The fingers continue the forearm, but always at right angles to the direction that the palm faces. If the palm
    // faces up, they also point a little backwards.
    const Vec palm = Normalized(facing * pose.At(side.palm), -outwards);
    const Vec fingers = Beside(-fore - facing.forward * (0.5 * std::max(0.0, palm.y)), palm, facing.forward);
    const Vec thumb = Cross(palm, fingers) * side.sign;
    figure[side.handBone] = {arm.end, {palm * -side.sign, -fingers, thumb}};
}

void PoseLeg(const Pose& pose, const Body& body, const Side& side, Figure& figure) {
    const BoneTransform& pelvis = figure[Bone::Pelvis];
    const Vec hip = pelvis.position + pelvis.rotation * Vec{side.sign * HIP_SIDE * body.hips, 0, 0};
    const Vec place = pose.At(side.foot) + Vec{side.sign * HIP_SIDE * (body.hips - 1), pose.lift, 0};
    // When the heel is up, the ball of the foot stays on the floor, and the foot turns around it. When the toes are up,
    // the foot turns around the ankle.
    const double heading = pose(side.toes, 1) * side.sign, heelUp = pose(side.toes, 0);
    const Rotation foot = Rotation::Angles(heelUp, 0, heading);
    const Vec toBall = {0, 0, FOOT};
    const Vec ankle =
        place + (heelUp < 0 ? Vec{0, ANKLE_HEIGHT, 0}
                            : Rotation::Heading(heading) * toBall + foot * (Vec{0, ANKLE_HEIGHT, 0} - toBall));

    const Vec bend = pelvis.rotation.forward + Rotation::Heading(heading).forward * 0.8 + Vec{0, 0.2, 0};
    const Limb leg = Reach(hip, ankle, THIGH, CALF, bend);
    figure[side.thigh] = {hip, Rotation::Towards(Normalized(hip - leg.joint, {0, 1, 0}), leg.bendTo, {0, 0, 1})};
    figure[side.calf] = {leg.joint,
                         Rotation::Towards(Normalized(leg.joint - leg.end, {0, 1, 0}), leg.bendTo, {0, 0, 1})};
    figure[side.footBone] = {leg.end, foot};
    figure[side.toe] = {leg.end + foot * Vec{0, -ANKLE_HEIGHT * 0.7, FOOT}, foot};
}

Vec PalmPoint(const Figure& figure, Bone hand, double above) {
    const BoneTransform& place = figure[hand];
    const Vec palm = place.rotation.right * (hand == Bone::RHand ? -1 : 1);
    return place.position - place.rotation.up * PALM + palm * above;
}

}  // namespace

const Body Body::normal = {};
const Body Body::sturdy = {1.04, 1.16, 1.12};

std::string_view BoneName(Bone bone) {
    return BONE_INFOS[static_cast<size_t>(bone)].name;
}

Bone BoneParent(Bone bone) {
    return BONE_INFOS[static_cast<size_t>(bone)].parent;
}

Figure PoseBody(const Pose& pose, const Body& body) {
    Figure figure;
    figure.rootPosition = {pose(Channel::Root, 0), 0, pose(Channel::Root, 1)};
    figure.rootTurn = pose(Channel::Root, 2);
    PoseTorso(pose, body, figure);
    for (const Side& side : SIDES) {
        PoseArm(pose, body, side, figure);
        PoseLeg(pose, body, side, figure);
    }
    return figure;
}

void Arch(Figure& figure, double longer, double degrees) {
    const Figure before = figure;
    const auto follow = [&](Bone bone, Bone above, double share) {
        const Rotation back = Rotation::Angles(degrees * share, 0, 0);
        const Vec way = before[bone].position - before[above].position;
        figure[bone] = {figure[above].position + back * way * (1 + longer), back * before[bone].rotation};
    };
    follow(Bone::Spine1, Bone::Spine2, 0.4);
    follow(Bone::Spine, Bone::Spine1, 0.8);
    follow(Bone::Pelvis, Bone::Spine, 1);
    figure[Bone::Body] = figure[Bone::Pelvis];
    for (const Side& side : SIDES) {
        for (const Bone bone : {side.thigh, side.calf, side.footBone, side.toe}) follow(bone, BoneParent(bone), 1);
    }
}

Vec HeldBall(const Figure& figure, Hold hold) {
    switch (hold) {
        case Hold::Left:
            return PalmPoint(figure, Bone::LHand, BALL_RADIUS);
        case Hold::Both:
            return (PalmPoint(figure, Bone::RHand, 0) + PalmPoint(figure, Bone::LHand, 0)) * 0.5;
        default:
            return PalmPoint(figure, Bone::RHand, BALL_RADIUS);
    }
}

}  // namespace hc::pose
