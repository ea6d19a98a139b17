// One clip as an author describes it: where parts of the body are at some frames, how the ball goes, and what happens
// when. A Motion fills in the rest for one build of body and gives the posed figure at any frame.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "tools/dataforge/pose/Skeleton.h"

namespace hc::pose {

constexpr int FRAME_RATE = 30;

struct Key {
    double frame = 0;
    std::array<double, 3> values{};
    bool stay = false;  // a foot: where it stood on the floor at the key before
};

struct Jump {
    int from = 0, to = 0;  // the frames at which the feet leave the floor and reach it again
    double height = 0;
};

// A stretch of the ball's way. Between two of them it flies from one to the other.
struct BallStep {
    int from = 0, to = 0;
    Hold hold = Hold::None;  // None: it touches the floor at `place`
    Vec place;               // from the root
};

// Something that the match or the views hear of at that frame.
struct ClipEvent {
    int frame = 0;
    std::string name, text;
};

// A key frame that the rules ask for, with its numbers.
struct Mark {
    int frame = 0;
    std::string name;
    std::vector<double> numbers;
};

struct Clip {
    std::string name;
    std::string about;
    std::string origin;  // the clip that it was made from
    bool loop = false;
    int frames = 0;
    int dunkOffSet = 1;
    std::vector<std::string> families;  // of actions, whose players look for the marks
    std::array<std::vector<Key>, CHANNELS> tracks;
    std::vector<Key> arch;  // how much longer the body is, and how far it is bent back
    std::vector<Jump> jumps;
    std::vector<BallStep> ball;
    std::vector<ClipEvent> events;
    std::vector<Mark> marks;

    const Mark* FindMark(std::string_view markName) const;
    // With those that follow from jumps and bounces, by time.
    std::vector<ClipEvent> AllEvents() const;

    void Mirror();
    void Stretch(int newFrames);
    // The second half of a walk is the first half in the mirror.
    void AddSecondStride();
};

class Motion {
public:
    Motion(const Clip& clip, const Body& body);

    Figure At(double frame) const;
    // False while the ball is nowhere in the clip: thrown already, or still to be caught.
    bool HasBall(double frame) const;

private:
    Figure PoseAt(double frame) const;
    Vec BallAt(double frame, const Figure& figure) const;

    const Clip& m_clip;
    const Body& m_body;
    std::array<std::vector<Key>, CHANNELS> m_tracks;  // feet as they stand on the floor, not from the root
};

}  // namespace hc::pose
