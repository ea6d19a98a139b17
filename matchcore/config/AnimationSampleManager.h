// The clips as the engine knows them: where root, right hand and ball are at each sample, and what happens when.
// Each body type has a file of its own. Every peer reads the same bytes and so computes the same movement.
//
// The files may come from a download, so every count, length and index in them is checked: a clip that says
// something impossible is dropped by its name, and a file that ends early keeps the clips before its end.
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

// AnimationManager::WrapMode. Play can do Once and Loop.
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
    const KeyFrame* objParameter = nullptr;  // for events made from key frames
};

struct AnimData {
    AnimationWrapMode wrapMode{};
    IM::Number frameRate;                   // frames a second
    IM::Number duration;                    // the last sample's time
    std::vector<SampleData> sampleDatas;    // at least one
    std::vector<AnimEventData> eventDatas;  // by ascending time; events of one time in the order of the file
};

class AnimationSampleManager : public ConfigBase {
public:
    AnimationSampleManager();
    // The registered table; none before there is one.
    static AnimationSampleManager* Instance();

    // A clip of a body type. One with the tag "_mixing" has the data of its base clip. None, with a line in the log,
    // for what is not there.
    const AnimData* GetAnimData(core::BodyType bodyType, Name clip) const;
    // The clip without its first "_mixing".
    Name GetBaseName(Name clip) const;

    std::vector<Name> ClipsOf(core::BodyType bodyType) const;

    // A name that is there already keeps its data.
    void AddAnimData(core::BodyType bodyType, Name clip, AnimData data);
    // Reads one file; index 0 for body type 1.
    void ReadConfigB(size_t bodyIndex, std::string_view bytes);

    std::vector<NameMap<std::unique_ptr<AnimData>>> m_datas;  // by body type - 1

private:
    NameMap<Name> m_baseNames;  // of all clips and of their mixing variants
};

}  // namespace hc
