// A sequence of clips that a model plays in a show, written as "rise&wave&idle". A cell can contain several sequences,
// separated by colons.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct AnimationSequence {
    std::string first;
    std::vector<std::string> others;  // the clips after the first; at least one
};

// Parses the sequences in a cell. One with fewer than two clips is logged and left out.
std::vector<AnimationSequence> ParseAnimationSequences(std::string_view cell);

}  // namespace hc
