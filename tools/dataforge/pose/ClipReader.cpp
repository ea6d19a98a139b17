/*
 * Reads text line by line into named poses, clips and speeds. ReadText strips comments and hands
 * the remaining words to ReadLine, which goes by the first word or else by the clip or pose that
 * is open. A clip stays open over many lines, and EndClip must finish it before the next pose or
 * clip begins and when the text ends. Derived poses and clips copy earlier ones, so the order of
 * files and lines matters. Flags record which inherited parts the open clip has already replaced.
 */
#include "tools/dataforge/pose/ClipReader.h"

#include <algorithm>
#include <utility>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "tools/dataforge/SourceFiles.h"

namespace hc::pose {

namespace {

// Position of the right wrist, relative to the centre of a ball that both hands hold. The left one mirrors it.
constexpr Vec GRIP = {0.125, -0.05, -0.07};

// The words are views into `line` and last as long as its text does. Repeated spaces leave empty
// pieces, which are dropped.
std::vector<std::string_view> WordsOf(std::string_view line) {
    std::vector<std::string_view> words;
    for (std::string_view word : Split(line, ' ')) {
        if (word = Trim(word); !word.empty()) words.push_back(word);
    }
    return words;
}

std::string_view WordAt(const std::vector<std::string_view>& words, size_t at) {
    // `words` must not be empty, because the message quotes its last word. ReadText ensures this
    // by skipping blank lines.
    if (at >= words.size()) throw FormatError(Format("A word is missing after \"{0}\".", words.back()));
    return words[at];
}

double NumberAt(const std::vector<std::string_view>& words, size_t at) {
    return ParseStrict<double>(WordAt(words, at));
}

int FrameAt(const std::vector<std::string_view>& words, size_t at) {
    return ParseStrict<int>(WordAt(words, at));
}

// Returns the text of `line` after `lastWord`. `lastWord` must be a view into `line`, not a copy of the word, because
// its address determines where the returned text begins.
std::string RestOf(std::string_view line, std::string_view lastWord) {
    return std::string(Trim(line.substr(static_cast<size_t>(lastWord.end() - line.begin()))));
}

// Parses "4..12", or "4" for a single frame.
void ReadFrames(std::string_view word, BallStep& step) {
    const auto ends = Split(word, "..");
    step.from = ParseStrict<int>(ends.front());
    step.to = ParseStrict<int>(ends.back());
}

}  // namespace

void ClipReader::ReadFolder(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() == ".clip" && !IsHidden(entry)) files.push_back(entry.path());
    }
    // A directory is listed in no particular order, but clips and poses can derive from those in
    // an earlier file. Names are compared as text, so "10.clip" is read before "2.clip".
    std::sort(files.begin(), files.end());
    for (const auto& file : files) {
        const auto text = ReadFile(file);
        if (!text) throw MissingError(Format("{0} can't be read.", file.string()));
        ReadText(file.filename().string(), *text);
    }
}

void ClipReader::ReadText(std::string_view fileName, std::string_view text) {
    int number = 0;
    try {
        for (std::string_view line : Split(text, '\n')) {
            ++number;
            line = line.substr(0, line.find('#'));
            if (const Words words = WordsOf(line); !words.empty()) ReadLine(words, line);
        }
        // The end of the text also ends its last clip. This is inside the try block so that an
        // error in the clip's stride is reported with the file's name, at the last line.
        EndClip();
    } catch (const Error& error) {
        throw FormatError(Format("{0}:{1}: {2}", fileName, number, error.what()));
    }
}

const Clip* ClipReader::Find(std::string_view name) const {
    const auto at = std::find_if(m_clips.begin(), m_clips.end(), [&](const Clip& clip) { return clip.name == name; });
    return at == m_clips.end() ? nullptr : &*at;
}

void ClipReader::ReadLine(const Words& words, std::string_view line) {
    // These three keywords are tested first, so they also work while a clip or pose is open. A
    // speed doesn't close it: the next line still belongs to the same clip or pose.
    if (words[0] == "pose") {
        BeginPose(words);
    } else if (words[0] == "clip") {
        BeginClip(words);
    } else if (words[0] == "speed") {
        // For a lone "speed", WordAt throws before begin() + 2 is formed. A repeated name replaces
        // the earlier list.
        m_speeds[std::string(WordAt(words, 1))].assign(words.begin() + 2, words.end());
    } else if (m_inClip) {
        ReadClipLine(words, line);
    } else if (m_pose) {
        for (size_t at = 0; at < words.size();) {
            const size_t taken = ReadChannel(words, at, *m_pose);
            if (taken == 0) throw FormatError(Format("\"{0}\" isn't a part of the body.", words[at]));
            at += taken;
        }
    } else {
        throw FormatError("This line doesn't belong to a pose or a clip.");
    }
}

void ClipReader::BeginPose(const Words& words) {
    EndClip();
    const std::string name(WordAt(words, 1));
    // ReadKeys looks for poses before channels, so a pose named like a channel would hide it.
    if (FindChannel(name) || m_poses.contains(name)) throw FormatError(Format("The name {0} is already in use.", name));
    NamedPose pose;
    if (words.size() > 2) {
        const auto origin = m_poses.find(WordAt(words, 3));
        if (words[2] != "of" || origin == m_poses.end())
            throw FormatError("A pose can only be derived \"of\" an earlier one.");
        // This is a copy, so the lines that follow change the new pose and leave its origin as it
        // was.
        pose = origin->second;
    }
    m_pose = &(m_poses[name] = pose);
}

void ClipReader::BeginClip(const Words& words) {
    // This must come first: if the clip above has a stride, its second half has to exist before
    // the new clip can copy it.
    EndClip();
    m_pose = nullptr;
    Clip clip;
    const std::string name(WordAt(words, 1));
    if (Find(name)) throw FormatError(Format("There is already a clip {0}.", name));
    const std::string_view how = WordAt(words, 2);
    if (how == "of") {
        const Clip* origin = Find(WordAt(words, 3));
        if (!origin) throw FormatError(Format("There is no clip {0} above.", words[3]));
        clip = *origin;
        clip.origin = origin->name;
        // The remaining words apply in their order: "clip B of A mirrored 24" copies A, mirrors
        // the copy and stretches it to 24 frames.
        for (size_t at = 4; at < words.size(); ++at) {
            if (words[at] == "mirrored") {
                clip.Mirror();
            } else {
                clip.Stretch(FrameAt(words, at));
            }
        }
    } else if (how == "loop" || how == "once") {
        clip.loop = how == "loop";
        clip.frames = FrameAt(words, 3);
        // EndClip adds the second stride, because the keys of the first are still to be read.
        m_stride = words.size() > 4 && words[4] == "stride";
    } else {
        throw FormatError("A clip needs \"loop\", \"once\" or \"of\" and another clip.");
    }
    if (clip.frames < 2) throw FormatError("A clip needs at least two frames.");
    clip.name = name;
    m_clips.push_back(std::move(clip));
    m_inClip = true;
}

void ClipReader::ReadClipLine(const Words& words, std::string_view line) {
    Clip& clip = m_clips.back();
    const std::string_view what = words[0];
    if (const auto frame = ParseNumber<double>(what)) {
        ReadKeys(*frame, words, 1);
    } else if (what == "about") {
        clip.about = RestOf(line, what);
    } else if (what == "family") {
        clip.families.assign(words.begin() + 1, words.end());
    } else if (what == "jump") {
        ReadJump(words);
    } else if (what == "arch") {
        ReadArch(words);
    } else if (what == "ball") {
        ReadBall(words);
    } else if (what == "event") {
        // Events are added to the inherited ones, whereas a clip's own jumps and ball steps
        // replace theirs.
        clip.events.push_back({FrameAt(words, 1), std::string(WordAt(words, 2)), RestOf(line, words[2])});
    } else if (what == "mark") {
        ReadMark(words);
    } else if (what == "dunkOffSet") {
        clip.dunkOffSet = FrameAt(words, 1);
    } else {
        throw FormatError(Format("A clip can't have a line \"{0}\".", what));
    }
}

void ClipReader::ReadKeys(double frame, const Words& words, size_t at) {
    // Collects the values of the line before they become keys, so later words override earlier
    // ones. A named pose replaces everything collected so far and therefore belongs before the
    // parts that differ from it.
    NamedPose given;
    while (at < words.size()) {
        if (const auto pose = m_poses.find(words[at]); pose != m_poses.end()) {
            // A named pose sets everything except the root.
            given = pose->second;
            const Pose standing;
            for (size_t i = 1; i < CHANNELS; ++i) {
                const ChannelInfo& info = Info(static_cast<Channel>(i));
                const double* values = &standing.numbers[info.first];
                // Parts that the pose leaves out get the default values. Without a key here, they
                // would be interpolated between their neighbouring keys instead.
                if (given.values[i].empty()) given.values[i].assign(values, values + info.count);
            }
            ++at;
        } else if (const auto channel = FindChannel(words[at]);
                   channel && IsFoot(*channel) && at + 1 < words.size() && words[at + 1] == "stay") {
            // Drops the foot's values from a pose earlier in the line. Otherwise the loop below
            // would set them in the same frame and so replace the `stay` key.
            given.values[static_cast<size_t>(*channel)].clear();
            SetKey(*channel, {frame, {}, true});
            at += 2;
        } else {
            const size_t taken = ReadChannel(words, at, given);
            if (taken == 0) throw FormatError(Format("\"{0}\" is neither a pose nor a part of the body.", words[at]));
            at += taken;
        }
    }
    for (size_t i = 0; i < CHANNELS; ++i) {
        if (given.values[i].empty()) continue;
        Key key{frame, {}, false};
        std::copy(given.values[i].begin(), given.values[i].end(), key.values.begin());
        SetKey(static_cast<Channel>(i), key);
    }
}

// Returns the number of words used, or 0 for an unknown word, which the callers report in their
// own terms.
size_t ClipReader::ReadChannel(const Words& words, size_t at, NamedPose& pose) {
    const auto values = [&](Channel channel) -> std::vector<double>& {
        return pose.values[static_cast<size_t>(channel)];
    };
    if (words[at] == "hold") {
        const double x = NumberAt(words, at + 1), y = NumberAt(words, at + 2), z = NumberAt(words, at + 3);
        // The numbers are the ball's centre: "hold 0 1.2 0.4" puts the right wrist at 0.125, 1.15,
        // 0.33 and the left one at -0.125, 1.15, 0.33.
        values(Channel::RHand) = {x + GRIP.x, y + GRIP.y, z + GRIP.z};
        values(Channel::LHand) = {x - GRIP.x, y + GRIP.y, z + GRIP.z};
        values(Channel::RPalm) = {-1, 0, 0.1};
        values(Channel::LPalm) = {1, 0, 0.1};
        return 4;
    }
    const auto channel = FindChannel(words[at]);
    if (!channel) return 0;
    const size_t count = Info(*channel).count;
    auto& numbers = values(*channel);
    numbers.clear();
    for (size_t part = 0; part < count; ++part) numbers.push_back(NumberAt(words, at + 1 + part));
    return 1 + count;
}

void ClipReader::SetKey(Channel channel, const Key& key) {
    const size_t at = static_cast<size_t>(channel);
    auto& track = m_clips.back().tracks[at];
    // The first key that a clip sets in a track discards the inherited keys. This must precede the
    // check of the order, which would otherwise compare with the origin's last key.
    if (!std::exchange(m_hasOwnTrack[at], true)) track.clear();
    if (channel == Channel::Root && track.empty() && key.frame > 0) track.push_back({});  // every clip begins at 0 0 0
    if (!track.empty() && track.back().frame > key.frame) {
        throw FormatError(Format("{0} already has a key in a later frame.", Info(channel).name));
    }
    // A second key in the same frame replaces the first, so the frames ascend strictly, as the
    // divisions in TrackReader require.
    if (!track.empty() && track.back().frame == key.frame) track.pop_back();
    track.push_back(key);
}

void ClipReader::ReadJump(const Words& words) {
    auto& jumps = m_clips.back().jumps;
    // The first jump line of a derived clip removes the inherited jumps, and further lines add to
    // it.
    if (!std::exchange(m_hasOwnJumps, true)) jumps.clear();
    jumps.push_back({FrameAt(words, 1), FrameAt(words, 2), NumberAt(words, 3)});
    if (jumps.back().to <= jumps.back().from) throw FormatError("A jump must end after it begins.");
}

void ClipReader::ReadArch(const Words& words) {
    auto& keys = m_clips.back().arch;
    // One line describes the whole curve in groups of three: frame, stretch and bend. It replaces
    // an earlier or inherited arch.
    keys.clear();
    for (size_t at = 1; at < words.size(); at += 3) {
        const double frame = FrameAt(words, at);
        if (!keys.empty() && frame <= keys.back().frame)
            throw FormatError("The frames of an arch must be in ascending order.");
        keys.push_back({frame, {NumberAt(words, at + 1), NumberAt(words, at + 2)}});
    }
}

void ClipReader::ReadBall(const Words& words) {
    auto& ball = m_clips.back().ball;
    if (!std::exchange(m_hasOwnBall, true)) ball.clear();
    // Takes pairs of a place and its frames, as in "right 0..4 floor 9 0.3 0.5". The floor uses
    // two more words, for x and z; its height stays 0 because BallAt adds the radius.
    for (size_t at = 1; at < words.size(); at += 2) {
        BallStep step;
        ReadFrames(WordAt(words, at + 1), step);
        if (words[at] == "floor") {
            step.place = {NumberAt(words, at + 2), 0, NumberAt(words, at + 3)};
            at += 2;
        } else if (words[at] == "right") {
            step.hold = Hold::Right;
        } else if (words[at] == "left") {
            step.hold = Hold::Left;
        } else if (words[at] == "both") {
            step.hold = Hold::Both;
        } else {
            throw FormatError(Format("A ball can't be at \"{0}\".", words[at]));
        }
        // A step may begin in the frame where the last one ends, as in "right 0..4 both 4..9". The
        // ball then changes hands without a flight.
        if (step.to < step.from || (!ball.empty() && step.from < ball.back().to))
            throw FormatError("The frames of a ball must be in ascending order.");
        ball.push_back(step);
    }
}

void ClipReader::ReadMark(const Words& words) {
    Mark mark{FrameAt(words, 1), std::string(WordAt(words, 2)), {}};
    for (size_t at = 3; at < words.size(); ++at) mark.numbers.push_back(NumberAt(words, at));
    auto& marks = m_clips.back().marks;
    // Removes an inherited or earlier mark of the same name, so the new one is what FindMark
    // returns.
    std::erase_if(marks, [&](const Mark& known) { return known.name == mark.name; });
    marks.push_back(std::move(mark));
}

// Also runs when no clip is open, and then just resets the state. Clearing the flags makes the
// next clip's own lines replace what it inherits, instead of adding to it.
void ClipReader::EndClip() {
    if (m_inClip && m_stride) m_clips.back().AddSecondStride();
    m_inClip = m_stride = m_hasOwnBall = m_hasOwnJumps = false;
    m_hasOwnTrack = {};
}

}  // namespace hc::pose
