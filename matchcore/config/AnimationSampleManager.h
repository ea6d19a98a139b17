// The animation clips as data for the match engine: the positions of root, right hand and ball at each sample, and the
// events. Each body type has its own file. All clients read the same bytes, and so compute the same movement.
//
// The files may come from a download, so every count, length and index in them is checked. An invalid clip is dropped,
// and its name logged. If a file ends early, the clips before its end are kept.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/NameMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Vector3.h"
#include "schema/core/Enums.h"

namespace hc {

struct KeyFrame;

// What happens at the end of a clip. The engine supports only Default, Once and Loop.
enum class AnimationWrapMode : int32_t { Default = 0, Once = 1, Loop = 2, PingPong = 4, ClampForever = 8 };
HC_ENUM_NAMES(AnimationWrapMode, Default, Once, Loop, PingPong, ClampForever)

enum class SampleNode : int32_t { Root, RHand, Ball, Count };
HC_ENUM_NAMES(SampleNode, Root, RHand, Ball, Count)

struct SampleNodeData {
    IM::Vector3 position;
    IM::Number horiAngle;  // about the vertical axis, in degrees
};

struct SampleData {
    IM::Number time;  // seconds from the clip's start
    std::array<SampleNodeData, static_cast<size_t>(SampleNode::Count)> nodes;

    const SampleNodeData& node(SampleNode which) const { return nodes[static_cast<size_t>(which)]; }
};

struct AnimEventData {
    Name funcName;
    IM::Number time;
    std::string stringParameter;
    int32_t intParameter = 0;
    IM::Number floatParameter;
    const KeyFrame* objParameter = nullptr;  // the key frame from which the event was made, or nullptr
};

struct AnimData {
    AnimationWrapMode wrapMode{};
    IM::Number frameRate;                   // frames a second
    IM::Number duration;                    // the last sample's time
    std::vector<SampleData> sampleDatas;    // at least one sample
    std::vector<AnimEventData> eventDatas;  // by ascending time; events with the same time are in the file's order
};

class AnimationSampleManager : public ConfigBase {
public:
    AnimationSampleManager();
    // Returns the registered table, or nullptr before it is registered.
    static AnimationSampleManager* Instance();

    // Returns a clip's data. A clip with the tag "_mixing" has the data of its base clip. Returns nullptr, and logs an
    // error, for an unknown clip or body type.
    const AnimData* GetAnimData(core::BodyType bodyType, Name clip) const;
    // Returns the clip's name without its first "_mixing".
    Name GetBaseName(Name clip) const;

    std::vector<Name> ClipsOf(core::BodyType bodyType) const;

    // Adds a clip. A clip that exists already keeps its data, and an error is logged.
    void AddAnimData(core::BodyType bodyType, Name clip, AnimData data);
    // Reads the file of one body type; `bodyIndex` 0 means body type 1.
    void ReadConfigB(size_t bodyIndex, std::string_view bytes);

    std::vector<NameMap<std::unique_ptr<AnimData>>> m_datas;  // indexed by body type - 1

private:
    NameMap<Name> m_baseNames;  // base names of all clips and of their "_mixing" variants
};

}  // namespace hc
