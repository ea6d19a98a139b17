/*
 * Turns clips into the two files per body type that the match engine reads: binary samples of
 * root, hand and ball, and XML with speeds, families and marks. WriteClipFiles first collects the
 * faults of the clips and throws if there are any. After that, the writing functions rely on what
 * was checked, such as that each mark has an entry in MARK_FORMS. Positions come from
 * pose::Motion, which is computed for a body, so the two body types get different samples and dunk
 * distances from the same clips.
 */
#include "tools/dataforge/ClipFiles.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <pugixml.hpp>
#include <sstream>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

namespace {

using pose::Bone;
using pose::Clip;
using pose::ClipEvent;
using pose::Figure;
using pose::Mark;
using pose::Vec;

// Samples are taken at frames 0, 2, 4 and so on, and one more at the clip's last frame.
constexpr int FRAMES_PER_SAMPLE = 2;
// A clip's marks and landings must come at least this many frames before its end. The player's state ends when his clip
// begins to fade into the next one, usually 9 frames before the end. Two more frames are needed because the match is
// only updated once per turn of 50 ms, which is 1.5 frames.
constexpr int FADE_FRAMES = 11;
// Events of a loop must come at least this many frames before its end. When a loop starts again, the match skips the
// events between its last update and the loop's end.
constexpr int TURN_FRAMES = 2;

// These numbers are written to the file as the ids of the nodes, and NODES as their count, so the
// order matters.
enum Node : int16_t { ROOT, RHAND, BALL, NODES };
enum NodeFlags : uint8_t { HAS_POSITION = 1, HAS_ANGLE = 2 };
enum EventFlags : uint8_t { HAS_TEXT = 2 };

class ByteWriter {
public:
    void Byte(uint8_t value) { m_bytes.push_back(static_cast<char>(value)); }
    void Int16(int16_t value) { LittleEndian(static_cast<uint16_t>(value), 2); }
    void Int32(int32_t value) { LittleEndian(static_cast<uint32_t>(value), 4); }
    void Number(IM::Number value) { Int32(value.raw); }
    // The length goes before the text in groups of 7 bits, lowest first, and a set high bit means
    // that another byte follows. A length of 300 is written as the bytes 0xAC and 0x02; a length
    // below 128 takes one byte.
    void Text(std::string_view text) {
        size_t length = text.size();
        for (; length >= 0x80; length >>= 7) Byte(static_cast<uint8_t>(length | 0x80));
        Byte(static_cast<uint8_t>(length));
        m_bytes += text;
    }
    // Moves the bytes out, so this must be the last call on a writer.
    std::string Take() { return std::move(m_bytes); }

private:
    void LittleEndian(uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) Byte(static_cast<uint8_t>(value >> (8 * i)));
    }
    std::string m_bytes;
};

// Rounds to the nearest step of the fixed-point number. With floor, halves go up for negative
// values too: -2.5 steps become -2, not -3.
IM::Number Quantised(double value) {
    return IM::Number::Raw(static_cast<int64_t>(std::floor(value * IM::Number::FRACTION_RANGE + 0.5)));
}

// Returns the time in seconds. The division is done in fixed point, not in double.
IM::Number TimeOf(int frame) {
    return IM::Number::FromInt(frame) / IM::Number::FromInt(pose::FRAME_RATE);
}

// The engine stores the positions of hand and ball in a space whose y axis points back and whose z axis points up.
void WriteNode(ByteWriter& out, Node node, Vec place) {
    out.Int16(node);
    out.Byte(HAS_POSITION);
    out.Number(Quantised(place.x));
    // A hand at (0.1, 1.2, 0.4) is written as 0.1, -0.4, 1.2.
    out.Number(Quantised(-place.z));
    out.Number(Quantised(place.y));
}

void WriteSample(ByteWriter& out, int frame, const Figure& figure) {
    out.Number(TimeOf(frame));
    // The count must match the nodes that follow. Unlike hand and ball, the root keeps its axes,
    // and it also has an angle, as its flags say.
    out.Int32(NODES);
    out.Int16(ROOT);
    out.Byte(HAS_POSITION | HAS_ANGLE);
    out.Number(Quantised(figure.rootPosition.x));
    out.Number(Quantised(figure.rootPosition.y));
    out.Number(Quantised(figure.rootPosition.z));
    out.Number(Quantised(figure.rootTurn));
    WriteNode(out, RHAND, figure[Bone::RHand].position);
    WriteNode(out, BALL, figure[Bone::Ball].position);
}

// Returns an event's text. OnBeginShoot starts the timing bar, so the text of that event is the number of frames until
// the release.
std::string EventText(const Clip& clip, const ClipEvent& event) {
    // If the shot begins at frame 10 and OnShoot is at frame 34, the text is "24". Without a
    // release, the event keeps its own text.
    const Mark* release = clip.FindMark("OnShoot");
    if (event.name != "OnBeginShoot" || !release) return event.text;
    return std::to_string(release->frame - event.frame);
}

void WriteClip(ByteWriter& out, const Clip& clip, const pose::Body& body) {
    const pose::Motion motion(clip, body);
    out.Text(clip.name);
    out.Int16(clip.loop ? 2 : 1);
    out.Number(IM::Number::FromInt(pose::FRAME_RATE));
    // The number of samples must be known before they are written. A clip of 5 frames has samples
    // at 0, 2, 4 and 5, and (5 + 1) / 2 + 1 is 4; one of 6 frames has them at 0, 2, 4 and 6, also
    // 4.
    out.Int32((clip.frames + FRAMES_PER_SAMPLE - 1) / FRAMES_PER_SAMPLE + 1);
    // Stops before the last frame, which the next line writes. So a clip with an even number of
    // frames doesn't get its last sample twice.
    for (int frame = 0; frame < clip.frames; frame += FRAMES_PER_SAMPLE) WriteSample(out, frame, motion.At(frame));
    WriteSample(out, clip.frames, motion.At(clip.frames));

    const auto events = clip.AllEvents();
    out.Int32(static_cast<int32_t>(events.size()));
    for (const ClipEvent& event : events) {
        const std::string text = EventText(clip, event);
        out.Number(TimeOf(event.frame));
        out.Text(event.name);
        // The flag tells the reader whether a text follows, so an empty text takes no bytes of its
        // own.
        out.Byte(text.empty() ? 0 : HAS_TEXT);
        if (!text.empty()) out.Text(text);
    }
}

// How a mark's numbers are written to the file: each in a child element of its own, or all in one "Param".
struct MarkForm {
    std::string_view name;
    size_t numbers;
    // If these are empty, the numbers become the attributes x and y of one "Param".
    std::string_view children[2] = {};
};
// The marks that a clip may have; FindFaults rejects others, and also a wrong count of numbers. No
// entry has more than two numbers, because MarkForm::children and AXES in AppendMark have room for
// two. Root2BallOffSet has none, since its value is computed from the pose.
constexpr MarkForm MARK_FORMS[] = {
    {"MoveToStartPos", 1},
    {"OnLayupShot", 1},
    {"Combo", 2},
    {"blockable", 1},
    {"RotateToAngle", 1},
    {"RotateToBasket", 2, {"RotateType", "Duration"}},
    {"Root2BallOffSet", 0},
    {"DefenderSpasticity", 1},
    {"OnCatch", 0},
    {"OnCatchBall", 0},
    {"OnBlock", 0},
    {"OnDunk", 0},
    {"OnLeaveGround", 0},
    {"OnPass", 0},
    {"OnPassBall", 0},
    {"OnPickUp", 0},
    {"OnPrepareToShoot", 0},
    {"OnRebound", 0},
    {"OnShoot", 0},
    {"LeftHand", 0},
    {"RightHand", 0},
    {"block", 0},
};

// Returns nullptr for an unknown mark. FindFaults reports that, and AppendMark relies on it having
// been reported.
const MarkForm* FormOf(const Mark& mark) {
    for (const MarkForm& form : MARK_FORMS) {
        if (form.name == mark.name) return &form;
    }
    return nullptr;
}

// The families of clips that PlayerAnimAttribute knows.
constexpr std::string_view FAMILIES[] = {
    "Dunk_Near",    "Dunk_Far",     "Layup_Near", "Layup_Far",       "Rebound",       "Catch", "Block",
    "Shoot",        "CrossOver",    "BackToBack", "Interception",    "PickBall",      "Pass",  "FollowingDunk",
    "AlleyoopDunk", "AlleyoopPass", "Boxout",     "BoxoutTurnRound", "ReboundingBall"};

// Keeps three decimals, so 0.12345 becomes 0.123.
std::string RoundedNumberText(double value) {
    return NumberText(std::floor(value * 1000 + 0.5) / 1000);
}

// Returns the horizontal distance from the root to the ball at the moment of the dunk or rebound. The engine needs it
// to scale the clip's root motion.
double ReachOf(const Clip& clip, const pose::Body& body) {
    // The dunk counts if a clip has both marks. One of them must be there, which FindFaults checks
    // for clips with Root2BallOffSet. The height is left out: a ball at (0.3, 2.9, 0.4) is 0.5
    // away.
    const Mark* moment = clip.FindMark("OnDunk");
    if (!moment) moment = clip.FindMark("OnRebound");
    const Vec ball = pose::Motion(clip, body).At(moment->frame)[Bone::Ball].position;
    return std::sqrt(ball.x * ball.x + ball.z * ball.z);
}

void AppendMark(pugi::xml_node parent, const Clip& clip, const Mark& mark, const pose::Body& body) {
    pugi::xml_node node = parent.append_child("KeyEvent");
    node.append_attribute("id") = mark.name.c_str();
    node.append_attribute("x") = mark.frame;
    const MarkForm& form = *FormOf(mark);
    // This value isn't taken from the clip file but measured for the given body, and written as a
    // negative number: a reach of 0.5 becomes -0.5.
    if (mark.name == "Root2BallOffSet") {
        pugi::xml_node offset = node.append_child("Param");
        offset.append_attribute("x") = RoundedNumberText(-ReachOf(clip, body)).c_str();
    } else if (!form.children[0].empty()) {
        for (size_t i = 0; i < mark.numbers.size(); ++i) {
            pugi::xml_node child = node.append_child(std::string(form.children[i]).c_str());
            child.append_attribute("x") = RoundedNumberText(mark.numbers[i]).c_str();
        }
    } else if (!mark.numbers.empty()) {
        pugi::xml_node child = node.append_child("Param");
        constexpr const char* AXES[] = {"x", "y"};
        for (size_t i = 0; i < mark.numbers.size(); ++i) {
            child.append_attribute(AXES[i]) = RoundedNumberText(mark.numbers[i]).c_str();
        }
    }
}

// In a layup, the engine either moves the player to the place where the jump begins, or scales the jump so that it
// reaches the rim. So the clip's marks must fit its root motion.
void FindLayupFaults(const Clip& clip, const std::function<void(const std::string&)>& fault) {
    const Mark *start = clip.FindMark("MoveToStartPos"), *leave = clip.FindMark("OnLeaveGround"),
               *shot = clip.FindMark("OnLayupShot");
    if (!shot) return;
    if (!start || !leave) return fault("a layup needs the marks MoveToStartPos and OnLeaveGround");
    const pose::Motion motion(clip, pose::Body::normal);
    if (pose::Length(motion.At(leave->frame).rootPosition) > 0) fault("the root moves before the jump");
    const double way = motion.At(shot->frame).rootPosition.z;
    // The distance to the basket at the start must be the way that the root covers until the shot
    // plus the distance that is left then. If the root has moved 1.8 forward at OnLayupShot, whose
    // number is 0.4, MoveToStartPos must be 2.2. A difference of up to 0.005 is accepted.
    if (std::abs(way + shot->numbers[0] - start->numbers[0]) > 0.005) {
        fault(Format("MoveToStartPos must be {0}", RoundedNumberText(way + shot->numbers[0])));
    }
}

void FindShotFaults(const Clip& clip, const std::function<void(const std::string&)>& fault) {
    if (!clip.FindMark("OnShoot")) return;
    int prepare = -1, begin = -1;
    for (const ClipEvent& event : clip.events) {
        if (event.name == "OnPrepareToShoot") prepare = event.frame;
        if (event.name == "OnBeginShoot") begin = event.frame;
    }
    // Both start at -1, so the second condition also catches a missing OnBeginShoot. The two
    // events may not share a frame. If an event occurs more than once, its last entry counts.
    if (prepare < 0 || begin <= prepare) fault("a shot needs the event OnPrepareToShoot, and after it OnBeginShoot");
}

void FindFaults(const Clip& clip, const std::function<void(const std::string&)>& fault) {
    // Reports a frame that is outside the clip or among its last `spare` frames. With 40 frames
    // and a spare of 11, frame 29 is the last one allowed.
    const auto inside = [&](int frame, std::string_view name, int spare) {
        if (frame < 0 || frame > clip.frames - spare) {
            fault(Format("{0} at frame {1} must be between 0 and {2}", name, frame, clip.frames - spare));
        }
    };
    for (const ClipEvent& event : clip.AllEvents()) {
        inside(event.frame, event.name, clip.loop ? TURN_FRAMES : 0);
        // A landing is checked twice; this second limit is the stricter one, and it holds for
        // loops as well.
        if (event.name == "OnGround") inside(event.frame, "The landing", FADE_FRAMES);
    }
    for (const Mark& mark : clip.marks) {
        const MarkForm* form = FormOf(mark);
        if (!form) {
            fault(Format("the engine has no mark {0}", mark.name));
        } else if (form->numbers != mark.numbers.size()) {
            fault(Format("the mark {0} takes {1} numbers", mark.name, form->numbers));
        }
        inside(mark.frame, mark.name, clip.loop ? 0 : FADE_FRAMES);
    }
    if (clip.FindMark("Root2BallOffSet") && !clip.FindMark("OnDunk") && !clip.FindMark("OnRebound")) {
        fault("Root2BallOffSet needs the mark OnDunk or OnRebound");
    }
    for (const std::string& family : clip.families) {
        if (std::find(std::begin(FAMILIES), std::end(FAMILIES), family) == std::end(FAMILIES)) {
            fault(Format("the engine has no family {0}", family));
        }
    }
    // MakeAnimInfo writes marks below the families of their clip, so without a family they would
    // be lost.
    if (!clip.marks.empty() && clip.families.empty()) fault("a clip with marks needs a family");
    FindLayupFaults(clip, fault);
    FindShotFaults(clip, fault);
    // Compared exactly, without a tolerance: a clip must start with its root in place and not
    // turned.
    const Figure first = pose::Motion(clip, pose::Body::normal).At(0);
    if (pose::Length(first.rootPosition) > 0 || first.rootTurn != 0) fault("the root must begin at 0 0 0");
}

}  // namespace

// Goes on after a fault, so that the author sees the faults of all clips at once. The clip's name
// and the full stop are added here, so the messages above have neither.
std::vector<std::string> FindClipFaults(const std::vector<Clip>& clips) {
    std::vector<std::string> faults;
    for (const Clip& clip : clips) {
        FindFaults(clip,
                   [&](const std::string& fault) { faults.push_back(Format("Clip {0}: {1}.", clip.name, fault)); });
    }
    return faults;
}

std::string MakeClipSamples(const std::vector<Clip>& clips, const pose::Body& body) {
    ByteWriter out;
    out.Int32(static_cast<int32_t>(clips.size()));
    for (const Clip& clip : clips) WriteClip(out, clip, body);
    return out.Take();
}

// The clips must have passed FindClipFaults, because AppendMark doesn't check the marks again.
std::string MakeAnimInfo(const pose::ClipReader& reader, const pose::Body& body) {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("AnimInfo");
    // Adds an element for a speed and returns it with the first number. With child names, each
    // child gets one number in the given order. Without them, one number is expected, and the
    // caller decides whether to write it as text or as an attribute. The numbers stay strings,
    // just as the reader gives them.
    const auto speed = [&](const char* name, std::initializer_list<const char*> children) {
        const auto found = reader.speeds().find(name);
        const size_t count = std::max<size_t>(children.size(), 1);
        if (found == reader.speeds().end() || found->second.size() != count) {
            throw FormatError(Format("The clip files need a line \"speed {0}\" with {1} number(s).", name, count));
        }
        pugi::xml_node node = root.append_child(name);
        size_t at = 0;
        for (const char* child : children) node.append_child(child).text() = found->second[at++].c_str();
        return std::pair(node, found->second[0]);
    };
    speed("RunSpeed", {"WithoutBall", "WithBall"});
    speed("RushSpeed", {"WithoutBall", "WithBall"});
    for (const char* name : {"DefenseSpeed", "BackToBackRunSpeed"}) {
        const auto [node, value] = speed(name, {});
        node.text() = value.c_str();
    }
    for (const char* name : {"TurningSpeed", "PassBallSpeed"}) {
        auto [node, value] = speed(name, {});
        node.append_attribute("x") = value.c_str();
    }

    // Holds the element of each family, so that clips of one family are gathered there even if
    // other clips stand between them. A clip with two families is written in both, with its marks.
    OrderedMap<std::string, pugi::xml_node> families;
    pugi::xml_node attributes = root.append_child("AnimAttribute");
    for (const Clip& clip : reader.clips()) {
        for (const std::string& family : clip.families) {
            pugi::xml_node& parent = families.GetOrAdd(family);
            // A new entry holds a null node, so the element is created when the family first
            // occurs.
            if (!parent) parent = attributes.append_child(family.c_str());
            pugi::xml_node node = parent.append_child("Clip");
            node.append_attribute("name") = clip.name.c_str();
            if (clip.dunkOffSet != 1) node.append_attribute("dunkOffSet") = clip.dunkOffSet;
            for (const Mark& mark : clip.marks) AppendMark(node, clip, mark, body);
        }
    }
    std::ostringstream text;
    // The file has no XML declaration, because the engine expects the table to be the file's first node.
    document.save(text, "    ", pugi::format_default | pugi::format_no_declaration);
    return text.str();
}

void WriteClipFiles(const pose::ClipReader& reader, const std::filesystem::path& folder) {
    // Checked before the first file is written, so clips with faults leave the old files as they
    // were. The exception has one line per fault.
    if (const auto faults = FindClipFaults(reader.clips()); !faults.empty()) {
        std::string text;
        for (const std::string& fault : faults) text += fault + "\n";
        throw FormatError(text);
    }
    // The order decides the number in the file names: 1 is the normal body, 2 the sturdy one.
    const pose::Body* bodies[] = {&pose::Body::normal, &pose::Body::sturdy};
    for (int type = 1; type <= 2; ++type) {
        const pose::Body& body = *bodies[type - 1];
        WriteFile(folder / Format("AnimationSampleB{0}.bytes", type), MakeClipSamples(reader.clips(), body));
        WriteFile(folder / Format("AnimInfo{0}.xml", type), MakeAnimInfo(reader, body));
    }
}

}  // namespace hc
