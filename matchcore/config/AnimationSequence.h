// One step of the animation that a model plays in a show, written as "folder&wave&cheer". The model plays one of the
// clips after the folder. A cell can contain several steps, separated by colons. They are played in this order.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct AnimationSequence {
    std::string first;
    std::vector<std::string> others;  // the clips in the folder `first`; at least one
};

// Parses the steps in a cell. A step without a clip is logged and left out.
std::vector<AnimationSequence> ParseAnimationSequences(std::string_view cell);

}  // namespace hc
