// A clip as its author describes it: the positions of body parts at some frames, the ball's path, and events. A Motion
// interpolates the clip for a skeleton with certain proportions, and returns the posed figure at any frame.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "tools/dataforge/pose/Skeleton.h"

namespace hc::pose {

constexpr int FRAME_RATE = 30;

// A key frame of the animation: the values of a track at that frame.
struct Key {
    double frame = 0;
    std::array<double, 3> values{};
    bool stay = false;  // the foot stays on the floor, where it was at the previous key
};

struct Jump {
    int from = 0, to = 0;  // the frames at which the feet leave the floor and reach it again
    double height = 0;
};

// Frames in which a player holds the ball, or in which it touches the floor. Between two steps, the ball flies from the
// first position to the second.
struct BallStep {
    int from = 0, to = 0;
    Hold hold = Hold::None;  // with None, the ball touches the floor at `place`
    Vec place;               // relative to the root
};

// An event that the match or the views receive when the clip reaches a frame.
struct ClipEvent {
    int frame = 0;
    std::string name, text;
};

// A frame that the rules of the match look up by its name, such as "OnShoot". Some marks also have numbers, such as a
// distance from the rim. The match engine calls a mark a key frame, but it has nothing to do with a Key.
struct Mark {
    int frame = 0;
    std::string name;
    std::vector<double> numbers;
};

struct Clip {
    std::string name;
    std::string about;
    std::string origin;  // name of the clip from which this one was made, or empty
    bool loop = false;
    int frames = 0;
    int dunkOffSet = 1;
    std::vector<std::string> families;  // kinds of actions whose rules use the marks, such as "Shoot"
    std::array<std::vector<Key>, CHANNELS> tracks;
    std::vector<Key> arch;  // how much the body is stretched (a fraction) and bent back (degrees)
    std::vector<Jump> jumps;
    std::vector<BallStep> ball;
    std::vector<ClipEvent> events;
    std::vector<Mark> marks;

    const Mark* FindMark(std::string_view markName) const;
    // Returns all events in order of time, including those that follow from jumps and bounces.
    std::vector<ClipEvent> AllEvents() const;

    void Mirror();
    void Stretch(int newFrames);
    // Adds the second half of a walk, which is the mirror image of the first half.
    void AddSecondStride();
};

class Motion {
public:
    Motion(const Clip& clip, const Body& body);

    Figure At(double frame) const;
    // Returns whether the clip has a ball at a frame. There is no ball before a catch, or after a throw.
    bool HasBall(double frame) const;

private:
    Figure PoseAt(double frame) const;
    Vec BallAt(double frame, const Figure& figure) const;

    const Clip& m_clip;
    const Body& m_body;
    std::array<std::vector<Key>, CHANNELS> m_tracks;  // feet relative to the clip's start, not to the root
};

}  // namespace hc::pose
