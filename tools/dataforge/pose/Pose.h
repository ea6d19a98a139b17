// A pose: where the hips, the hands and the feet of a player are and how he bends, as some forty plain numbers in
// metres and degrees. They are the numbers of the clip files, so a pose can be read aloud: "hips 0 -0.1 0" are hips
// ten centimetres lower than when standing.
#pragma once

#include <array>
#include <cstddef>
#include <optional>
#include <string_view>

#include "tools/dataforge/pose/PoseMath.h"

namespace hc::pose {

// A group of numbers that one word of a clip file sets.
enum class Channel {
    Root,    // right, forward, turn: where the model's root stands, from where the clip began
    Hips,    // right, up, forward: from where they are when standing straight
    Tilt,    // lean, side, turn of the hips
    Spine,   // lean, side, turn of the chest against the hips
    Head,    // lean, side, turn against the chest
    RHand,   // right, up, forward: the wrist, from the middle of the shoulders, as the chest faces
    LHand,   //
    RPalm,   // right, up, forward: where the palm looks
    LPalm,   //
    RElbow,  // degrees that the elbow is raised outwards from where it hangs by itself
    LElbow,  //
    RFoot,   // right, up, forward: from the root; up is counted from the floor, or from the jump's height
    LFoot,   //
    RToes,   // heel up, toes out: degrees
    LToes,   //
    Count
};

constexpr size_t CHANNELS = static_cast<size_t>(Channel::Count);
constexpr size_t NUMBERS = 39;

struct ChannelInfo {
    std::string_view name;
    size_t first;            // its place among the numbers
    size_t count;            //
    Channel partner;         // the same on the other side of the body
    std::string_view signs;  // how each number changes in a mirror: + or -
};

const ChannelInfo& Info(Channel channel);
std::optional<Channel> FindChannel(std::string_view name);
constexpr bool IsFoot(Channel channel) {
    return channel == Channel::RFoot || channel == Channel::LFoot;
}

class Pose {
public:
    // Standing straight, arms hanging.
    Pose();

    double operator()(Channel channel, size_t part) const { return numbers[Info(channel).first + part]; }
    Vec At(Channel channel) const { return {(*this)(channel, 0), (*this)(channel, 1), (*this)(channel, 2)}; }

    std::array<double, NUMBERS> numbers{};
    double lift = 0;  // the height of a jump
};

}  // namespace hc::pose
