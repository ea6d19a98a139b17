// An animation clip: how bones, and members that are registered for reflection, change over time. Plain data, shared by
// all ClipPlayers that play it. The clips of basketball players are binary files, which `dataforge` makes from
// data/clips/. All others are written by hand, as a text like "Popup/Open.motion":
//
//     <clip length="0.6" wrap="Once">
//         <track object="Window/Title" member="Transform.position">
//             <key time="0" value="0 80 0"/>
//             <key time="0.4" value="0 0 0" form="Linear"/>
//         </track>
//         <track object="." member="Sprite.spriteName"><key time="0.3" value="star"/></track>
//         <event time="0.6" call="OnFinish" text="..."/>
//     </clip>
//
// Floats, vectors and colours are interpolated between keys. Other values, such as integers, change at their key. An
// event calls the function of that name on all components of the ClipPlayer's object that have registered it for
// reflection.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "stage/maths/Quaternion.h"
#include "stage/play/Curve.h"

namespace hc {

class ClassInfo;
struct MemberInfo;

// What a clip does after its last frame: end, start again, or hold the last pose.
enum class ClipWrap { Once, Loop, Hold };
HC_ENUM_NAMES(ClipWrap, Once, Loop, Hold)

class Clip {
public:
    static constexpr const char* kExtension = ".motion";
    static std::shared_ptr<const Clip> Read(std::string_view path, const std::string& content);

    struct BoneTrack {
        std::string path;                   // from the ClipPlayer's object to the bone
        std::vector<Vector3> positions;     // one per sample, or a single one for a bone of fixed length
        std::vector<Quaternion> rotations;  // one per sample, or a single one
    };
    struct MemberTrack {
        std::string path;
        std::string className;
        const ClassInfo* info = nullptr;
        std::string name;
        const MemberInfo* member = nullptr;
        std::vector<Curve> numbers;  // one for each float, if the member's type consists of floats
        struct Step {
            float time;
            std::shared_ptr<const void> value;  // of the member's type
        };
        std::vector<Step> steps;  // for members whose type doesn't consist of floats
    };
    struct Event {
        float time = 0;
        std::string function;
        std::optional<std::string> text;
    };

    std::string path;
    std::string name;  // the last part of the path
    float length = 0;  // seconds
    ClipWrap wrap = ClipWrap::Once;
    float sampleRate = 30;
    std::vector<BoneTrack> bones;
    std::vector<MemberTrack> members;
    std::vector<Event> events;  // in order of time

    // Returns the clip in the binary format. It leaves out `members`: only clips that are written as text have them.
    std::string ToBytes() const;

private:
    void ReadBytes(std::string_view content);
    void ReadText(const std::string& content);
};

}  // namespace hc
