// A pose: the positions of a player's hips, hands and feet, and how he bends, as 39 numbers in metres and degrees. Clip
// files contain the same numbers. "hips 0 -0.1 0" means that the hips are ten centimetres lower than when he stands.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

#include "tools/dataforge/pose/PoseMath.h"

namespace hc::pose {

// A group of numbers that one word of a clip file sets.
enum class Channel {
    Root,   // right, forward, turn: the root, relative to where the clip began
    Hips,   // right, up, forward: relative to the hips of a player who stands straight
    Tilt,   // degrees by which the hips lean forward, lean right, and turn right
    Spine,  // degrees by which the chest leans forward, leans right, and turns right, relative to the hips
    Head,   // degrees by which the head leans forward, leans right, and turns right, relative to the chest
    RHand,  // right, up, forward: the wrist, relative to the middle of the shoulders and to the chest's direction
    LHand,
    RPalm,  // the direction that the palm faces, as a vector (right, up, forward)
    LPalm,
    RElbow,  // degrees by which the elbow is raised outwards from its natural position
    LElbow,
    RFoot,  // right, up, forward: relative to the root, which is on the floor; "up" doesn't include a jump's height
    LFoot,
    RToes,  // degrees: heel up, toes out
    LToes,
    Count
};

constexpr size_t CHANNELS = static_cast<size_t>(Channel::Count);
constexpr size_t NUMBERS = 39;

struct ChannelInfo {
    std::string_view name;
    size_t first;            // index of the channel's first number in a pose
    size_t count;            // how many numbers the channel has
    Channel partner;         // the channel for the body's other side; for Hips and others without a side, itself
    std::string_view signs;  // for each number, whether a mirror keeps (+) or inverts (-) it
};

const ChannelInfo& Info(Channel channel);
std::optional<Channel> FindChannel(std::string_view name);
constexpr bool IsFoot(Channel channel) {
    return channel == Channel::RFoot || channel == Channel::LFoot;
}

class Pose {
public:
    // A player who stands straight, with hanging arms.
    Pose();

    double operator()(Channel channel, size_t part) const { return numbers[Info(channel).first + part]; }
    Vec At(Channel channel) const { return {(*this)(channel, 0), (*this)(channel, 1), (*this)(channel, 2)}; }

    std::array<double, NUMBERS> numbers{};
    double lift = 0;  // the current height of a jump, in metres
};

}  // namespace hc::pose
