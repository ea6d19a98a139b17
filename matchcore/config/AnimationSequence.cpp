/*
 * Splits a cell into steps at colons, and each step at ampersands into a folder and its clips.
 */
#include "matchcore/config/AnimationSequence.h"

#include "base/Debug.h"
#include "base/Text.h"

namespace hc {

std::vector<AnimationSequence> ParseAnimationSequences(std::string_view cell) {
    std::vector<AnimationSequence> sequences;
    for (const std::string_view text : Split(cell, ':')) {
        const auto clips = Split(text, '&');
        // A folder alone has size 1 and is skipped: a&b:c:d&e gives two steps.
        if (clips.size() < 2) {
            Debug::LogErrorFormat("Error Animation Sequence : {0}", text);
            continue;
        }
        sequences.push_back({std::string(clips[0]), {clips.begin() + 1, clips.end()}});
    }
    return sequences;
}

}  // namespace hc
