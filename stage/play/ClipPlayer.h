// Plays animation clips on its object and the objects below it, several at once. Each clip has a ClipState with its
// time, speed and weight, which anybody may change at any time.
//
// Layers are evaluated from the highest down. Within a layer clips are blended by their weights, and the lower layers
// get the weight that is left. So the legs can keep running while a passing clip in a higher layer, masked to the upper
// body, moves the arms. Additive clips come last: they add how their current pose differs from their first frame.
//
// A pose doesn't jump when the set of clips changes, or when a clip is restarted: the bones cross-fade from the pose
// that was last shown. Call Cut() to skip this cross-fade. Members, such as a widget's colour, change immediately. Only
// CrossFade() cross-fades them, too.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Ref.h"
#include "stage/objects/Component.h"
#include "stage/play/Clip.h"

namespace hc {

enum class ClipBlend { Mix, Additive };
HC_ENUM_NAMES(ClipBlend, Mix, Additive)

class ClipState {
public:
    ClipState(std::string_view stateName, std::shared_ptr<const Clip> played)
        : name(stateName), clip(std::move(played)), wrap(clip->wrap) {}

    const std::string name;
    const std::shared_ptr<const Clip> clip;
    ClipWrap wrap;
    float time = 0;    // seconds
    float speed = 1;   // 0 stands still, below 0 goes backward
    float weight = 1;  // within its layer
    int layer = 0;
    ClipBlend blend = ClipBlend::Mix;

    // Adds an object to the clip's mask. A clip with a mask moves only the objects in it, and all objects below them.
    void AddToMask(const SceneObject& top);
    bool isPlaying() const { return m_isPlaying; }
    // Returns how many times the clip has played. 1.5 means once completely, and then half of it again.
    float normalisedTime() const { return clip->length > 0 ? m_rounds + time / clip->length : 1; }

private:
    friend class ClipPlayer;

    bool m_isPlaying = false;
    bool m_isAtStart = false;  // events at the clip's start time haven't been raised yet
    float m_rounds = 0;
    std::vector<Ref<SceneObject>> m_mask;  // the mask; empty if the clip moves everything
    // For each track of the clip: the index of the bone or member that it moves, in ClipPlayer::m_bones or
    // ClipPlayer::m_members. kNowhere if it doesn't exist, or isn't in the mask.
    static constexpr size_t kNowhere = ~size_t(0);
    std::vector<size_t> m_bones;
    std::vector<size_t> m_members;
    bool m_isBound = false;
};

class ClipPlayer : public Component {
public:
    // --- clips
    // Adds a clip under `name`, or under the clip's own name if `name` is empty. Replaces an earlier clip of that name.
    ClipState& AddClip(std::shared_ptr<const Clip> clip, std::string_view name = {});
    void RemoveClip(std::string_view name);
    void RemoveAllClips();
    bool HasClip(std::string_view name) const { return m_states.Contains(name); }
    ClipState* Find(std::string_view name) const;  // nullptr if there is no such clip
    std::vector<std::shared_ptr<const Clip>> clips() const;
    void set_clips(const std::vector<std::shared_ptr<const Clip>>& clips);
    // Name of the clip that plays as soon as this component is created.
    std::string firstClip;

    // --- playing. Play(), PlayFromStart() and CrossFade() log an error and return false if there is no such clip.
    // Plays a clip, and ends all others of its layer. If it is already playing, it goes on from its current time.
    bool Play(std::string_view name);
    bool PlayFromStart(std::string_view name);
    // Plays a clip like Play(), but cross-fades from the current pose and member values for `seconds`.
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    bool isPlaying() const { return !m_playing.empty(); }
    // Shows the next pose as it is, without a cross-fade from the last one.
    void Cut() { m_isCut = true; }
    // Immediately shows the pose of all clips at their current times, instead of in the frame's pose step.
    void Sample();

protected:
    void OnCreated() override;
    void OnEnabled() override { Cut(); }  // its last pose is out of date
    void OnPose(const StageTime& time) override;

private:
    // Something that clips animate: a bone, or a member such as a widget's colour. Holds the weights of these clips.
    struct Target {
        std::string path;
        Ref<SceneObject> object;
        float left = 0;   // weight that is left for this layer and those below
        float asked = 0;  // sum of the weights in this layer
        float total = 0;
    };
    struct BoneTarget : Target {
        bool isOfOneClip = false;  // true if the pose comes from one clip alone, so nothing is blended
        Vector3 position;          // blended from all clips, without the cross-fade
        Quaternion rotation;
        Vector3 seenPosition;
        Quaternion seenRotation;
        Vector3 shift;  // from `position` to where the bone was shown when the cross-fade began
        Quaternion turn;
    };
    struct MemberTarget : Target {
        Ref<Component> component;  // empty for members of SceneObject and Transform
        void* self = nullptr;
        const MemberInfo* member = nullptr;
        Vector4 numbers;
        Vector4 seenNumbers;
        Vector4 shift;
        bool hasNumbers = false;
        bool isSeen = false;
        const void* step = nullptr;
    };
    struct DueEvent {
        std::shared_ptr<const Clip> clip;
        const Clip::Event* event;
    };

    ClipState* Need(std::string_view name) const;
    ClipState* Begin(std::string_view name, float seconds, bool isFade);
    void Start(ClipState& state);
    void End(ClipState& state);
    void Change(float seconds = kDefaultFade, bool isFade = false);
    void Bind(ClipState& state);
    size_t BoneTargetOf(const std::string& path);
    size_t MemberTargetOf(const Clip::MemberTrack& track);
    bool IsInMask(const ClipState& state, const Ref<SceneObject>& object) const;

    void Advance(ClipState& state, float seconds);
    void FindEvents(const ClipState& state, float from, float to);
    void StartCrossFade();
    void MixClips();
    void MixLayer(size_t first, size_t last);
    void AddBones(const ClipState& state, float weight);
    void AddMembers(const ClipState& state, float weight);
    void AddOnTop(const ClipState& state);
    void Show();

    OrderedMap<std::string, std::unique_ptr<ClipState>> m_states;
    std::vector<ClipState*> m_playing;
    std::vector<BoneTarget> m_bones;
    std::vector<MemberTarget> m_members;
    std::vector<DueEvent> m_events;

    // The state of the cross-fade from the last shown pose to the pose of the clips. `kDefaultFade` is its usual length
    // in seconds.
    static constexpr float kDefaultFade = 0.1f;
    bool m_hasChanged = false;  // the clips to be shown have changed since the last pose
    bool m_isCut = true;
    bool m_isFade = false;           // members, such as a widget's colour, cross-fade as the bones do
    float m_seconds = kDefaultFade;  // length of the cross-fade
    float m_left = 0;                // share of the cross-fade that is left, from 1 down to 0
};

}  // namespace hc
