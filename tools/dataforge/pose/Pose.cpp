/*
 * Holds the one table that says where each channel's numbers lie in a pose, and looks channels up
 * in it by enum value or by name. The constructor of Pose places its starting values through the
 * same table, so the layout is written down only once.
 */
#include "tools/dataforge/pose/Pose.h"

#include <algorithm>

namespace hc::pose {

namespace {

// The rows must stand in the order of Channel, because Info uses the enum's value as an index and
// FindChannel turns an index back into a channel. Each `first` is the previous row's `first` plus
// its `count`, such as 15 + 3 = 18 for lhand.
constexpr ChannelInfo INFOS[CHANNELS] = {
    {"root", 0, 3, Channel::Root, "-+-"},    {"hips", 3, 3, Channel::Hips, "-++"},
    {"tilt", 6, 3, Channel::Tilt, "+--"},    {"spine", 9, 3, Channel::Spine, "+--"},
    {"head", 12, 3, Channel::Head, "+--"},   {"rhand", 15, 3, Channel::LHand, "-++"},
    {"lhand", 18, 3, Channel::RHand, "-++"}, {"rpalm", 21, 3, Channel::LPalm, "-++"},
    {"lpalm", 24, 3, Channel::RPalm, "-++"}, {"relbow", 27, 1, Channel::LElbow, "+"},
    {"lelbow", 28, 1, Channel::RElbow, "+"}, {"rfoot", 29, 3, Channel::LFoot, "-++"},
    {"lfoot", 32, 3, Channel::RFoot, "-++"}, {"rtoes", 35, 2, Channel::LToes, "++"},
    {"ltoes", 37, 2, Channel::RToes, "++"},
};
static_assert(INFOS[CHANNELS - 1].first + INFOS[CHANNELS - 1].count == NUMBERS);

}  // namespace

const ChannelInfo& Info(Channel channel) {
    return INFOS[static_cast<size_t>(channel)];
}

std::optional<Channel> FindChannel(std::string_view name) {
    const auto at =
        std::find_if(std::begin(INFOS), std::end(INFOS), [&](const auto& info) { return info.name == name; });
    if (at == std::end(INFOS)) return std::nullopt;
    return static_cast<Channel>(at - std::begin(INFOS));
}

// Numbers that aren't set here stay 0. RFoot begins at 29, so its 0.1 goes into numbers[29].
Pose::Pose() {
    const auto set = [this](Channel channel, std::initializer_list<double> values) {
        std::copy(values.begin(), values.end(), numbers.begin() + static_cast<long>(Info(channel).first));
    };
    set(Channel::RHand, {0.25, -0.5, 0.05});
    set(Channel::LHand, {-0.25, -0.5, 0.05});
    set(Channel::RPalm, {-1, 0, 0});
    set(Channel::LPalm, {1, 0, 0});
    set(Channel::RFoot, {0.1, 0, 0});
    set(Channel::LFoot, {-0.1, 0, 0});
}

}  // namespace hc::pose
