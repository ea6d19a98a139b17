// How things move over time: bones, and any described member of named objects. Plain data, shared by all who play it
// (ClipPlayer.h). The moves of players come from the same poses as the match's clips, as binary files; for everything
// else an author writes a text, "Popup/Open.motion":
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
// Numbers, vectors and colours flow from key to key; anything else changes at its key. An event calls the function of
// that name on all components of the player's object that have it.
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

// What follows its last frame: it is over, begins again, or holds its last pose.
enum class ClipWrap { Once, Loop, Hold };
HC_ENUM_NAMES(ClipWrap, Once, Loop, Hold)

class Clip {
public:
    static constexpr const char* kExtension = ".motion";
    static std::shared_ptr<const Clip> Read(std::string_view path, const std::string& content);

    struct BoneTrack {
        std::string path;                   // from the player's object
        std::vector<Vector3> positions;     // one for each sample, or a single one for a bone of fixed length
        std::vector<Quaternion> rotations;  // likewise
    };
    struct MemberTrack {
        std::string path;
        std::string className;
        const ClassInfo* info = nullptr;
        std::string name;
        const MemberInfo* member = nullptr;
        std::vector<Curve> numbers;  // of a member that is made of floats
        struct Step {
            float time;
            std::shared_ptr<const void> value;  // of the member's type
        };
        std::vector<Step> steps;  // of any other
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
    std::vector<Event> events;  // by time

    // The binary form. Members have none: whoever makes clips by program moves bones.
    std::string ToBytes() const;

private:
    void ReadBytes(std::string_view content);
    void ReadText(const std::string& content);
};

}  // namespace hc
