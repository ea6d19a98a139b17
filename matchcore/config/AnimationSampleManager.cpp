/*
 * Decodes the binary clip files and serves their clips by body type and name. `ReadConfigB` takes
 * clips one after the other from a `ByteReader`, whose position alone tells where the next value
 * starts, so fields must be read in the file's order even if the clip is then dropped. A valid
 * clip gets extra events from the key frames in `GameMatchConfig`, has its events sorted, and goes
 * to `AddAnimData`. The key frames must therefore be loaded before the clips; otherwise these
 * events are absent.
 */
#include "matchcore/config/AnimationSampleManager.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/TableCursor.h"

namespace hc {

namespace {

constexpr std::string_view kFileName = "AnimationSampleB";
constexpr int kBodyTypes = 2;  // body types 1 and 2 have clips

// Reads little-endian values one after the other. Throws FormatError at the end of the file.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : m_bytes(bytes) {}

    template <class T>
    T Read() {
        uint64_t value = 0;
        int shift = 0;
        for (const char byte : Take(sizeof(T))) {
            // Builds the value byte by byte, so the result doesn't depend on the machine's byte
            // order: 0x34, 0x12 gives 0x1234. The cast to `uint8_t` keeps a byte above 0x7F from
            // spreading its sign over the higher bits.
            value |= uint64_t{static_cast<uint8_t>(byte)} << shift;
            shift += 8;
        }
        return static_cast<T>(value);
    }
    IM::Number ReadNumber() { return IM::Number::Raw(Read<int32_t>()); }
    IM::Vector3 ReadVector() {
        const IM::Number x = ReadNumber();
        const IM::Number y = ReadNumber();
        const IM::Number z = ReadNumber();
        return {x, y, z};
    }
    // Reads a text. Its length comes first, in groups of seven bits.
    std::string_view ReadText() {
        // The top bit of a byte means that another one follows: 0x96, 0x01 gives 22 + (1 << 7) =
        // 150. A fifth byte with this bit is refused. The returned view points into the file's
        // bytes, so a caller must copy it to keep it longer.
        uint64_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto group = Read<uint8_t>();
            length |= uint64_t{group & 0x7fu} << shift;
            if (group < 0x80) return Take(length);
        }
        throw FormatError("A text has no possible length.");
    }

private:
    std::string_view Take(uint64_t size) {
        if (size > m_bytes.size()) throw FormatError("The file ends early.");
        const std::string_view taken = m_bytes.substr(0, size);
        m_bytes.remove_prefix(size);
        return taken;
    }

    std::string_view m_bytes;
};

// Reads a whole sample. Returns false if it contains an unknown node.
bool ReadSample(ByteReader& bytes, SampleData& sample) {
    bool isValid = true;
    sample.time = bytes.ReadNumber();
    const auto nodeCount = bytes.Read<int32_t>();
    for (int32_t i = 0; i < nodeCount; ++i) {
        // A negative index becomes a large one, such as -1 to 65535, so the one comparison below
        // refuses it too.
        const auto index = static_cast<uint16_t>(bytes.Read<int16_t>());
        const auto flags = bytes.Read<uint8_t>();
        SampleNodeData node;
        if (flags & 1) node.position = bytes.ReadVector();
        if (flags & 2) node.horiAngle = bytes.ReadNumber();
        if (index < sample.nodes.size()) {
            sample.nodes[index] = node;
        } else {
            // Reading goes on, so that the next sample starts at the right byte.
            isValid = false;
        }
    }
    return isValid;
}

AnimEventData ReadEvent(ByteReader& bytes) {
    AnimEventData event;
    event.time = bytes.ReadNumber();
    event.funcName = Name(bytes.ReadText());
    const auto flags = bytes.Read<uint8_t>();
    // A parameter takes up bytes only if its bit is set: flags 5 means an integer, then a float,
    // and no text.
    if (flags & 1) event.intParameter = bytes.Read<int32_t>();
    if (flags & 2) event.stringParameter = bytes.ReadText();
    if (flags & 4) event.floatParameter = bytes.ReadNumber();
    return event;
}

// Reads a clip. Returns what is wrong with it, or an empty text.
std::string_view ReadClip(ByteReader& bytes, AnimData& clip) {
    std::string_view fault;
    clip.wrapMode = static_cast<AnimationWrapMode>(bytes.Read<int16_t>());
    clip.frameRate = bytes.ReadNumber();
    const auto sampleCount = bytes.Read<int32_t>();
    // A count that is too high ends in a FormatError, as each sample takes at least eight bytes. A
    // negative one gives no samples.
    for (int32_t i = 0; i < sampleCount; ++i) {
        if (!ReadSample(bytes, clip.sampleDatas.emplace_back())) fault = "it has a node that doesn't exist";
    }
    if (clip.sampleDatas.empty()) {
        fault = "it has no sample";
    } else {
        clip.duration = clip.sampleDatas.back().time;
    }
    const auto eventCount = bytes.Read<int32_t>();
    // Events are read even after a fault, to reach the start of the next clip.
    for (int32_t i = 0; i < eventCount; ++i) clip.eventDatas.push_back(ReadEvent(bytes));
    return fault;
}

// Adds an event to the clip for every key frame that turns the player to the basket.
void AddKeyFrameEvents(PlayerAttributes& attributes, Name clipName, AnimData& clip) {
    for (auto& [_, family] : attributes.animItemAttrs) {
        const auto* attr = family.Find(clipName);
        if (!attr) continue;
        for (const auto& key : (*attr)->keyFrame) {
            auto* turn = dynamic_cast<KeyFrame_RotateToBasket*>(key.get());
            if (!turn) continue;
            turn->frameRate = clip.frameRate;
            AnimEventData& event = clip.eventDatas.emplace_back();
            event.funcName = turn->id;
            event.time = turn->TimeAt(clip.frameRate);
            // The event doesn't own the key frame, so the attributes must outlive the clip.
            event.objParameter = turn;
        }
    }
}

}  // namespace

AnimationSampleManager::AnimationSampleManager() {
    for (size_t i = 0; i < kBodyTypes; ++i) {
        RegisterBytesFile(Format("{0}{1}", kFileName, i + 1),
                          [this, i](std::string_view bytes) { ReadConfigB(i, bytes); });
    }
}

AnimationSampleManager* AnimationSampleManager::Instance() {
    return ConfigManager::GetConfig<AnimationSampleManager>();
}

void AnimationSampleManager::ReadConfigB(size_t bodyIndex, std::string_view content) {
    auto* match = ConfigManager::GetConfig<GameMatchConfig>();
    ByteReader bytes(content);
    const auto clipCount = bytes.Read<int32_t>();
    // Declared outside the `try` so that the error can name it. If the file ends within a name,
    // this is still the clip before.
    Name clipName;
    try {
        for (int32_t i = 0; i < clipCount; ++i) {
            clipName = Name(bytes.ReadText());
            AnimData clip;
            const std::string_view fault = ReadClip(bytes, clip);
            if (!fault.empty()) {
                Debug::LogErrorFormat("{0}: clip {1} is dropped: {2}.", TableCursor::Text(), clipName, fault);
                continue;
            }
            if (match) AddKeyFrameEvents(match->playerAttributes[bodyIndex], clipName, clip);
            // The sort is stable, so at equal times the file's events keep their order and come
            // before those from key frames, which were appended.
            std::stable_sort(clip.eventDatas.begin(), clip.eventDatas.end(),
                             [](const AnimEventData& a, const AnimEventData& b) { return a.time < b.time; });
            AddAnimData(static_cast<core::BodyType>(bodyIndex + 1), clipName, std::move(clip));
            TableCursor::CountRow();
        }
    } catch (const FormatError& error) {
        throw FormatError(Format("{0} The last clip was {1}.", error.what(), clipName));
    }
}

void AnimationSampleManager::AddAnimData(core::BodyType bodyType, Name clip, AnimData data) {
    const auto index = static_cast<size_t>(bodyType) - 1;
    if (index >= m_datas.size()) m_datas.resize(index + 1);
    // Each clip has its own allocation, so pointers from `GetAnimData` stay valid when the
    // containers grow.
    if (!m_datas[index].InsertIfAbsent(clip, std::make_unique<AnimData>(std::move(data)))) {
        Debug::LogErrorFormat("Already have clip data: {0}", clip);
    }
    m_baseNames.InsertIfAbsent(clip, GetBaseName(clip));
    // Stores the tagged name as well, so that looking up either name needs no text search. Base
    // names don't depend on the body type, so all body types share this map.
    m_baseNames.InsertIfAbsent(Name(clip.text() + std::string(CoreConst::MIXING_TAG)), GetBaseName(clip));
}

Name AnimationSampleManager::GetBaseName(Name clip) const {
    if (const Name* known = m_baseNames.Find(clip)) return *known;
    const std::string& text = clip.text();
    const size_t tag = text.find(CoreConst::MIXING_TAG);
    if (tag == std::string::npos) return clip;
    // Removes just the first tag, wherever it is: run_mixing_left has it at 3 and becomes
    // run_left.
    return Name(text.substr(0, tag) + text.substr(tag + CoreConst::MIXING_TAG.size()));
}

std::vector<Name> AnimationSampleManager::ClipsOf(core::BodyType bodyType) const {
    std::vector<Name> clips;
    const auto index = static_cast<size_t>(bodyType) - 1;
    if (index >= m_datas.size()) return clips;
    for (const auto& [clip, _] : m_datas[index]) clips.push_back(clip);
    return clips;
}

const AnimData* AnimationSampleManager::GetAnimData(core::BodyType bodyType, Name clip) const {
    const auto index = static_cast<size_t>(bodyType) - 1;
    // Body type 0 wraps to the largest `size_t`, so this check catches it too.
    if (index >= m_datas.size()) {
        Debug::LogErrorFormat("AnimationSamplerManager, bodytype input: {0} is out of range", bodyType);
        return nullptr;
    }
    const Name base = GetBaseName(clip);
    if (const auto* data = m_datas[index].Find(base)) return data->get();
    Debug::LogErrorFormat("AnimationSampleManager, no animation data for clip: {0}", base);
    return nullptr;
}

}  // namespace hc
