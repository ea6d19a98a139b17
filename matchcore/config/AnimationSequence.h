// Clips that a model plays one after the other in a show: "rise&wave&idle". Cells hold several, between colons.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct AnimationSequence {
    std::string first;
    std::vector<std::string> others;  // at least one
};

// A sequence of one clip is logged and left out.
std::vector<AnimationSequence> ParseAnimationSequences(std::string_view cell);

}  // namespace hc
