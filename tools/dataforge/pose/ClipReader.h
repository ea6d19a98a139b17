// Reads the clip files of a folder: named poses, clips, and clips that are made from others. The format is described
// where the files are, in data/clips/README.md. Errors name the file and the line.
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
    // All files "*.clip", by name; a pose or clip may be used in any line below its own.
    void ReadFolder(const std::filesystem::path& folder);
    void ReadText(std::string_view fileName, std::string_view text);

    const std::vector<Clip>& clips() const { return m_clips; }
    const Clip* Find(std::string_view name) const;
    // The lines "speed NAME number..."
    const std::map<std::string, std::vector<std::string>, std::less<>>& speeds() const { return m_speeds; }

private:
    using Words = std::vector<std::string_view>;
    struct NamedPose {
        std::array<std::vector<double>, CHANNELS> values;  // those that differ from standing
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
    // Reads "NAME numbers" into the pose; returns how many words it took, 0 for a word that is none of the body's.
    size_t ReadChannel(const Words& words, size_t at, NamedPose& pose);
    // A second line for the same frame replaces what the first said.
    void SetKey(Channel channel, const Key& key);
    void EndClip();

    std::vector<Clip> m_clips;
    std::map<std::string, NamedPose, std::less<>> m_poses;
    std::map<std::string, std::vector<std::string>, std::less<>> m_speeds;

    NamedPose* m_pose = nullptr;  // the block being read
    bool m_inClip = false;
    bool m_stride = false;
    std::array<bool, CHANNELS> m_own{};  // tracks that the clip describes itself, and does not take from its origin
    bool m_ownBall = false;              //
    bool m_ownJumps = false;             //
};

}  // namespace hc::pose
