/*
 * Reads clips from two formats and writes one of them. Read() tells them apart by the first
 * characters: binary content fills `bones` and `events`, text fills `members` and `events`.
 * ReadMember() resolves class and member names against the reflection data while loading, so a
 * wrong name fails here and not during play. ToBytes() and ReadBytes() must handle the same values
 * in the same order, because the binary format has no field names. Read() finally sorts the
 * events, whichever format they came from.
 */
#include "stage/play/Clip.h"

#include <algorithm>
#include <array>
#include <pugixml.hpp>

#include "base/ClassInfo.h"
#include "stage/maths/TypeTexts.h"
#include "stage/play/Bytes.h"

namespace hc {

namespace {

constexpr std::string_view kClipMagic = "HCM1";
// The file stores the components of a rotation as integers: the value 1 is stored as 32767.
constexpr float kRotationUnit = 32767;

using PackedRotation = std::array<int16_t, 4>;

// Each component must lie between -1 and 1 to fit into 16 bits. For example, 0.5 becomes 16383.5,
// which is rounded to 16384.
PackedRotation Pack(const Quaternion& q) {
    const auto pack = [](float part) { return static_cast<int16_t>(std::lround(part * kRotationUnit)); };
    return {pack(q.x), pack(q.y), pack(q.z), pack(q.w)};
}

// There is no division by kRotationUnit, because normalising removes the common factor and also
// the rounding error in the length: (0, 0, 0, 32767) becomes (0, 0, 0, 1).
Quaternion Unpack(const PackedRotation& p) {
    return Quaternion{static_cast<float>(p[0]), static_cast<float>(p[1]), static_cast<float>(p[2]),
                      static_cast<float>(p[3])}
        .Normalized();
}

// Returns how many floats a value of this type consists of, or 0 if clips don't interpolate the type.
size_t FloatsIn(const TypeInfo* type) {
    // ClipPlayer sums up the floats of a member in a Vector4, so a type added here can't have more
    // than four.
    if (type == &TypeOf<float>()) return 1;
    if (type == &TypeOf<Vector2>()) return 2;
    if (type == &TypeOf<Vector3>()) return 3;
    if (type == &TypeOf<Vector4>() || type == &TypeOf<Colour>()) return 4;
    return 0;
}

Clip::MemberTrack ReadMember(pugi::xml_node node) {
    Clip::MemberTrack track;
    track.path = node.attribute("object").as_string(".");
    const std::string_view target = node.attribute("member").as_string();
    const size_t dot = target.find('.');
    track.className = target.substr(0, dot);
    track.name = dot == target.npos ? std::string_view() : target.substr(dot + 1);
    track.info = ClassInfo::Find(track.className);
    void* none = nullptr;
    track.member = track.info ? track.info->FindMember(track.name, none) : nullptr;
    if (!track.member || !track.member->canBeSet) throw MissingError(Format("Clips can't animate \"{0}\".", target));

    const size_t floats = FloatsIn(track.member->type);
    // One list of keys per float. A Vector3 key "0 80 0" at time 0 adds the keys 0, 80 and 0 to
    // three lists. For other types there are no lists, and the value becomes a step.
    std::vector<std::vector<Curve::Key>> keys(floats);
    for (const pugi::xml_node key : node.children("key")) {
        const auto time = TypeText<float>::Read(key.attribute("time").as_string("0"));
        const auto storage = std::make_shared<ValueStorage>();
        void* const place = storage->Make(*track.member->type);
        track.member->type->read(place, key.attribute("value").as_string());
        const auto form = TypeText<CurveForm>::Read(key.attribute("form").as_string("Smooth"));
        for (size_t i = 0; i < floats; ++i) keys[i].push_back({time, static_cast<const float*>(place)[i], form});
        // This shared_ptr points to the value but keeps the whole storage alive.
        if (floats == 0) track.steps.push_back({time, {storage, place}});
    }
    for (auto& list : keys) track.numbers.emplace_back(std::move(list));
    return track;
}

}  // namespace

std::shared_ptr<const Clip> Clip::Read(std::string_view path, const std::string& content) {
    auto clip = std::make_shared<Clip>();
    clip->path = path;
    clip->name = path.substr(path.rfind('/') + 1);
    if (content.starts_with(kClipMagic)) {
        clip->ReadBytes(std::string_view(content).substr(kClipMagic.size()));
    } else {
        clip->ReadText(content);
    }
    const auto isEarlier = [](const Event& a, const Event& b) { return a.time < b.time; };
    // ClipPlayer relies on this order when it collects events. The stable sort keeps events of the
    // same time in the order of the file.
    std::stable_sort(clip->events.begin(), clip->events.end(), isEarlier);
    return clip;
}

void Clip::ReadText(const std::string& content) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_string(content.c_str());
    const pugi::xml_node root = document.child("clip");
    if (!result || !root) throw FormatError(Format("Clip {0} can't be read: {1}", path, result.description()));
    wrap = TypeText<ClipWrap>::Read(root.attribute("wrap").as_string("Once"));
    for (const pugi::xml_node node : root.children("track")) {
        const MemberTrack& track = members.emplace_back(ReadMember(node));
        for (const Curve& curve : track.numbers) length = std::max(length, curve.length());
        for (const MemberTrack::Step& step : track.steps) length = std::max(length, step.time);
    }
    for (const pugi::xml_node node : root.children("event")) {
        Event& event = events.emplace_back();
        event.time = TypeText<float>::Read(node.attribute("time").as_string("0"));
        event.function = node.attribute("call").as_string();
        if (const pugi::xml_attribute text = node.attribute("text")) event.text = text.value();
        length = std::max(length, event.time);
    }
    // Replaces the length found so far, which comes from the keys and events. It may also be
    // shorter.
    if (const pugi::xml_attribute wanted = root.attribute("length")) length = TypeText<float>::Read(wanted.value());
}

std::string Clip::ToBytes() const {
    ByteWriter out;
    for (const char letter : kClipMagic) out.Value(letter);
    out.Value(length);
    // Stored as the enum's number, so reordering ClipWrap would change the meaning of existing
    // files.
    out.Value(wrap);
    out.Value(sampleRate);
    out.Value(static_cast<uint32_t>(bones.size()));
    for (const BoneTrack& bone : bones) {
        out.Text(bone.path);
        out.List(bone.positions);
        std::vector<PackedRotation> rotations;
        std::transform(bone.rotations.begin(), bone.rotations.end(), std::back_inserter(rotations), Pack);
        out.List(rotations);
    }
    out.Value(static_cast<uint32_t>(events.size()));
    for (const Event& event : events) {
        out.Value(event.time);
        out.Text(event.function);
        // A missing text and an empty one differ: ClipPlayer passes no argument for the first and
        // an empty one for the second.
        out.Value(event.text.has_value());
        if (event.text) out.Text(*event.text);
    }
    return out.Take();
}

void Clip::ReadBytes(std::string_view content) {
    ByteReader in(content);
    length = in.Value<float>();
    wrap = in.Value<ClipWrap>();
    sampleRate = in.Value<float>();
    // The comparisons are negated so that NaN, for which both are false, is refused too.
    if (!(length >= 0) || !(sampleRate > 0) || EnumName(wrap).empty()) {
        throw FormatError(Format("Clip {0} has a damaged header.", path));
    }
    for (auto count = in.Value<uint32_t>(); count > 0; --count) {
        BoneTrack& bone = bones.emplace_back();
        bone.path = in.Text();
        bone.positions = in.List<Vector3>();
        const auto rotations = in.List<PackedRotation>();
        std::transform(rotations.begin(), rotations.end(), std::back_inserter(bone.rotations), Unpack);
        // ClipPlayer takes the first sample and computes size() - 1, so both lists need at least
        // one.
        if (bone.positions.empty() || bone.rotations.empty()) {
            throw FormatError(Format("Clip {0} has no data for {1}.", path, bone.path));
        }
    }
    for (auto count = in.Value<uint32_t>(); count > 0; --count) {
        Event& event = events.emplace_back();
        event.time = in.Value<float>();
        event.function = in.Text();
        if (in.Value<uint8_t>()) event.text = in.Text();
    }
}

}  // namespace hc
