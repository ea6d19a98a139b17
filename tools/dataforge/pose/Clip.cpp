/*
 * Edits clips and turns them into posed figures. TrackReader joins the keys of a track, linearly
 * for the root and with cubics otherwise. A Motion first converts foot keys to coordinates of the
 * clip's start, so that a foot can stay planted while the root moves on; PoseAt converts them
 * back, and At adds the ball and the arch. BallAt poses the body at other frames too, because a
 * flight begins and ends where the hands are then. A Motion keeps references, so its clip and body
 * must outlive it.
 */
#include "tools/dataforge/pose/Clip.h"

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc::pose {

namespace {

constexpr Channel FEET[] = {Channel::RFoot, Channel::LFoot};

template <class Tracks>
auto& TrackOf(Tracks& tracks, Channel channel) {
    return tracks[static_cast<size_t>(channel)];
}

Key MirroredKey(Key key, const ChannelInfo& info) {
    for (size_t part = 0; part < info.count; ++part) {
        if (info.signs[part] == '-') key.values[part] = -key.values[part];
    }
    return key;
}

// Returns the slope at the middle one of three keys. With these slopes a cubic is monotone: it never overshoots a key.
double Slope(double stepBefore, double riseBefore, double stepAfter, double riseAfter) {
    const double before = riseBefore / stepBefore, after = riseAfter / stepAfter;
    // A flat side or a change of direction gets slope 0, which keeps a peak at its key and a zero
    // out of the divisions below.
    if (before * after <= 0) return 0;
    // This weighted harmonic mean leans towards the gentler side: with equal steps and slopes of 1
    // and 3 it gives 1.5, not 2.
    const double w1 = 2 * stepAfter + stepBefore, w2 = stepAfter + 2 * stepBefore;
    return (w1 + w2) / (w1 / before + w2 / after);
}

// Interpolates between the keys of a track. In a loop, the first key follows the last.
class TrackReader {
public:
    TrackReader(const std::vector<Key>& keys, int period, bool isLinear = false)
        : m_keys(keys), m_period(period), m_isLinear(isLinear) {}

    // An empty track leaves `values` untouched, so the caller's defaults remain. Keys must be in
    // ascending order without a repeated frame, because the steps between them are divisors.
    void Read(double frame, double* values, size_t count) const {
        if (m_keys.empty()) return;
        const int size = static_cast<int>(m_keys.size());
        int next = 0;
        while (next < size && m_keys[static_cast<size_t>(next)].frame <= frame) ++next;
        const int at = next - 1;
        // Outside the keys of a clip that doesn't loop, the nearest key is held. In a loop, `at`
        // may be -1 or `next` may be `size`, and the helpers below map these to the neighbouring
        // round.
        if (size == 1 || (m_period == 0 && (at < 0 || next == size))) {
            const auto& held = m_keys[static_cast<size_t>(std::clamp(at, 0, size - 1))].values;
            std::copy_n(held.begin(), count, values);
            return;
        }
        const double step = Frame(next) - Frame(at);
        const double t = (frame - Frame(at)) / step;
        for (size_t part = 0; part < count; ++part) {
            const double from = Value(at, part), to = Value(next, part);
            if (m_isLinear) {
                values[part] = from + (to - from) * t;
                continue;
            }
            const double m0 = SlopeAt(at, part) * step, m1 = SlopeAt(next, part) * step;
            const double t2 = t * t, t3 = t2 * t;
            values[part] =
                from * (2 * t3 - 3 * t2 + 1) + m0 * (t3 - 2 * t2 + t) + to * (3 * t2 - 2 * t3) + m1 * (t3 - t2);
        }
    }

private:
    // With keys at 0, 5 and 15 and a period of 20, index -1 is the key at 15 moved to frame -5,
    // and index 3 is the key at 0 moved to 20. SlopeAt reaches down to index -2, so a loop needs
    // two keys to get here.
    int Round(int index) const { return index < 0 ? -1 : index / static_cast<int>(m_keys.size()); }
    const Key& At(int index) const {
        return m_keys[static_cast<size_t>(index - Round(index) * static_cast<int>(m_keys.size()))];
    }
    double Frame(int index) const { return At(index).frame + Round(index) * m_period; }
    double Value(int index, size_t part) const { return At(index).values[part]; }
    double SlopeAt(int index, size_t part) const {
        // Without a loop, an end key lacks a neighbour on one side. Slope 0 lets the movement
        // start and stop gently.
        if (m_period == 0 && (index == 0 || index + 1 == static_cast<int>(m_keys.size()))) return 0;
        return Slope(Frame(index) - Frame(index - 1), Value(index, part) - Value(index - 1, part),
                     Frame(index + 1) - Frame(index), Value(index + 1, part) - Value(index, part));
    }

    const std::vector<Key>& m_keys;
    int m_period;
    bool m_isLinear;
};

}  // namespace

const Mark* Clip::FindMark(std::string_view markName) const {
    const auto at = std::find_if(marks.begin(), marks.end(), [&](const Mark& mark) { return mark.name == markName; });
    return at == marks.end() ? nullptr : &*at;
}

std::vector<ClipEvent> Clip::AllEvents() const {
    std::vector<ClipEvent> all = events;
    for (const Jump& jump : jumps) {
        if (jump.from >= 0) all.push_back({jump.from, "OnLeaveGround", {}});  // else the clip begins in the air
        all.push_back({jump.to, "OnGround", {}});
    }
    for (const BallStep& step : ball) {
        if (step.hold == Hold::None) all.push_back({step.from, "OnBallGrounded", {}});
    }
    // The sort is stable, so in the same frame the clip's own events stay ahead of those derived
    // from jumps and bounces.
    std::stable_sort(all.begin(), all.end(), [](const ClipEvent& a, const ClipEvent& b) { return a.frame < b.frame; });
    return all;
}

void Clip::Mirror() {
    // Partners swap their keys, so writing in place would mix moved keys with ones that are still
    // to be read.
    std::array<std::vector<Key>, CHANNELS> mirrored;
    for (size_t i = 0; i < CHANNELS; ++i) {
        const ChannelInfo& info = Info(static_cast<Channel>(i));
        for (const Key& key : tracks[i]) TrackOf(mirrored, info.partner).push_back(MirroredKey(key, info));
    }
    tracks = std::move(mirrored);
    for (BallStep& step : ball) {
        step.place.x = -step.place.x;
        if (step.hold == Hold::Left) {
            step.hold = Hold::Right;
        } else if (step.hold == Hold::Right) {
            step.hold = Hold::Left;
        }
    }
    for (Mark& mark : marks) {
        if (mark.name == "RightHand") {
            mark.name = "LeftHand";
        } else if (mark.name == "LeftHand") {
            mark.name = "RightHand";
        } else if (mark.name == "RotateToAngle") {
            mark.numbers[0] = -mark.numbers[0];
        }
    }
}

void Clip::Stretch(int newFrames) {
    const double factor = static_cast<double>(newFrames) / frames;
    // Whole frames are rounded, with halves going up, while keys may become fractions: from 20 to
    // 30 frames, an event at 5 moves to 8 and a key at 5 to 7.5. Floor also treats negative frames
    // this way, which a jump that begins in the air can have.
    const auto stretch = [&](int& frame) { frame = static_cast<int>(std::floor(frame * factor + 0.5)); };
    for (auto& track : tracks) {
        for (Key& key : track) key.frame *= factor;
    }
    for (Key& key : arch) key.frame *= factor;
    for (Jump& jump : jumps) stretch(jump.from), stretch(jump.to);
    for (BallStep& step : ball) stretch(step.from), stretch(step.to);
    for (ClipEvent& event : events) stretch(event.frame);
    for (Mark& mark : marks) stretch(mark.frame);
    frames = newFrames;
}

void Clip::AddSecondStride() {
    // The loop reads a copy because it appends to `tracks`. In a walk of 30 frames, a key of one
    // foot at 4 becomes a key of the other at 19. As the given keys lie before the middle and the
    // new ones don't, the tracks stay in ascending order.
    const auto first = tracks;
    for (size_t i = 0; i < CHANNELS; ++i) {
        const ChannelInfo& info = Info(static_cast<Channel>(i));
        for (const Key& key : first[i]) {
            if (key.frame >= frames / 2.0)
                throw FormatError(
                    Format("{0} may only describe its first stride; the second is its mirror image.", name));
            Key mirrored = MirroredKey(key, info);
            mirrored.frame += frames / 2.0;
            TrackOf(tracks, info.partner).push_back(mirrored);
        }
    }
    const auto steps = events;
    for (ClipEvent event : steps) {
        // Events move by whole frames: half of 25 is 12 here, but 12.5 for the keys.
        event.frame += frames / 2;
        events.push_back(event);
    }
}

Motion::Motion(const Clip& clip, const Body& body) : m_clip(clip), m_body(body), m_tracks(clip.tracks) {
    const TrackReader root(TrackOf(m_tracks, Channel::Root), 0, true);
    for (const Channel foot : FEET) {
        // The foot's last place, for the `stay` keys that follow. With heading 0, a foot set 0.2
        // ahead of a root at z = 1 stands at 1.2, and a `stay` key still says 1.2 when the root
        // has reached 1.5. Before the first placed key, this is the origin.
        std::array<double, 3> stood{};
        for (Key& key : TrackOf(m_tracks, foot)) {
            if (key.stay) {
                key.values = stood;
                continue;
            }
            double at[3] = {};
            root.Read(key.frame, at, 3);
            const Vec place = Rotation::Heading(at[2]) * Vec{key.values[0], key.values[1], key.values[2]};
            key.values = stood = {place.x + at[0], place.y, place.z + at[1]};
        }
    }
}

Figure Motion::At(double frame) const {
    Figure figure = PoseAt(frame);
    Vec ball = BallAt(frame, figure);
    ball.y = std::max(ball.y, BALL_RADIUS);
    figure[Bone::Ball].position = figure[Bone::Prop].position = ball;
    double arch[2] = {};
    TrackReader(m_clip.arch, 0).Read(frame, arch, 2);
    if (arch[0] != 0 || arch[1] != 0) Arch(figure, arch[0], arch[1]);
    return figure;
}

Figure Motion::PoseAt(double frame) const {
    Pose pose;
    for (size_t i = 0; i < CHANNELS; ++i) {
        const ChannelInfo& info = Info(static_cast<Channel>(i));
        // The root is interpolated linearly. A smooth curve would begin at speed 0, so a player who is running when the
        // clip starts would stop for a moment.
        const TrackReader track(m_tracks[i], m_clip.loop ? m_clip.frames : 0, static_cast<Channel>(i) == Channel::Root);
        track.Read(frame, &pose.numbers[info.first], info.count);
    }
    const Vec root = {pose(Channel::Root, 0), 0, pose(Channel::Root, 1)};
    const Rotation back = Rotation::Heading(-pose(Channel::Root, 2));
    for (const Channel foot : FEET) {
        // A foot without keys has its default numbers, which are already relative to the root.
        if (TrackOf(m_tracks, foot).empty()) continue;
        const Vec place = back * (pose.At(foot) - root);
        double* numbers = &pose.numbers[Info(foot).first];
        numbers[0] = place.x, numbers[1] = place.y, numbers[2] = place.z;
    }
    for (const Jump& jump : m_clip.jumps) {
        const double t = (frame - jump.from) / (jump.to - jump.from);
        // A parabola with its top halfway: a jump of 0.8 from frame 10 to 20 lifts the body by 0.6
        // at 12.5 and by 0.8 at 15.
        if (t > 0 && t < 1) pose.lift = jump.height * 4 * t * (1 - t);
    }
    return PoseBody(pose, m_body);
}

bool Motion::HasBall(double frame) const {
    return !m_clip.ball.empty() &&
           (m_clip.loop || (frame >= m_clip.ball.front().from && frame <= m_clip.ball.back().to));
}

Vec Motion::BallAt(double frame, const Figure& figure) const {
    const auto& steps = m_clip.ball;
    if (steps.empty()) return HeldBall(figure, Hold::Right);
    const auto place = [](const BallStep& step, const Figure& then) {
        return step.hold == Hold::None ? step.place + Vec{0, BALL_RADIUS, 0} : HeldBall(then, step.hold);
    };
    size_t next = 0;
    while (next < steps.size() && steps[next].from <= frame) ++next;
    const bool atStart = next == 0, atEnd = next == steps.size();
    const BallStep& before = atStart ? steps.back() : steps[next - 1];
    const BallStep& after = atEnd ? steps.front() : steps[next];
    // During a step the ball follows the hands of the current figure or touches the floor. If two
    // steps share a frame, the later one applies.
    if (!atStart && frame <= before.to) return place(before, figure);
    if (!m_clip.loop && (atStart || atEnd)) return place(atStart ? after : before, figure);

    const Vec start = place(before, PoseAt(before.to)), end = place(after, PoseAt(after.from));
    // Across the seam of a loop, one end moves by a whole period. In 20 frames, with a last step
    // that ends at 17 and a first that begins at 2, frame 19 lies between 17 and 22, and frame 1
    // between -3 and 2.
    const double from = before.to - (atStart ? m_clip.frames : 0), to = after.from + (atEnd ? m_clip.frames : 0);
    const double t = (frame - from) / (to - from);
    // A ball on its way down to the floor, or up from it, is fastest at the floor.
    double rise = t;
    // Halfway in time, a falling ball has covered 0.4 of its height and a rising one 0.6.
    if (after.hold == Hold::None) rise = t * (0.6 + 0.4 * t);
    if (before.hold == Hold::None) rise = t * (1.4 - 0.4 * t);
    const Vec way = end - start;
    return start + Vec{way.x * t, way.y * rise, way.z * t};
}

}  // namespace hc::pose
