// Reads clip files: named poses, clips, and clips that are made from others. The format is described in
// data/clips/README.md. Errors name the file and the line.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/dataforge/pose/Clip.h"

namespace hc::pose {

class ClipReader {
public:
    // Reads all files "*.clip" in the order of their names. A line can use the poses and clips that were defined before
    // it, also in earlier files.
    void ReadFolder(const std::filesystem::path& folder);
    void ReadText(std::string_view fileName, std::string_view text);

    const std::vector<Clip>& clips() const { return m_clips; }
    const Clip* Find(std::string_view name) const;
    // Returns the speeds by their names. A line "speed NAME number..." sets one or more numbers for a name.
    const std::map<std::string, std::vector<std::string>, std::less<>>& speeds() const { return m_speeds; }

private:
    using Words = std::vector<std::string_view>;
    struct NamedPose {
        std::array<std::vector<double>, CHANNELS> values;  // empty for a channel that is as in a standing pose
    };

    void ReadLine(const Words& words, std::string_view line);
    void BeginPose(const Words& words);
    void BeginClip(const Words& words);
    void ReadClipLine(const Words& words, std::string_view line);
    void ReadKeys(double frame, const Words& words, size_t at);
    void ReadJump(const Words& words);
    void ReadArch(const Words& words);
    void ReadBall(const Words& words);
    void ReadMark(const Words& words);
    // Reads "NAME numbers" from `words` into the pose. Returns the number of words read, or 0 if the first of them
    // names no part of the body.
    size_t ReadChannel(const Words& words, size_t at, NamedPose& pose);
    // Adds a key to a track. A second key for the same frame replaces the first.
    void SetKey(Channel channel, const Key& key);
    void EndClip();

    std::vector<Clip> m_clips;
    std::map<std::string, NamedPose, std::less<>> m_poses;
    std::map<std::string, std::vector<std::string>, std::less<>> m_speeds;

    NamedPose* m_pose = nullptr;  // the pose that is being read, or nullptr
    bool m_inClip = false;
    bool m_stride = false;
    std::array<bool, CHANNELS> m_hasOwnTrack{};  // tracks that the clip sets itself; a derived clip copies the others
    bool m_hasOwnBall = false;                   // whether the clip sets the ball's path itself
    bool m_hasOwnJumps = false;                  // whether the clip sets its jumps itself
};

}  // namespace hc::pose
