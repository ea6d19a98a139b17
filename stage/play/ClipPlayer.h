// Plays animation clips on its object and the objects below it, several at once. Each clip has a ClipState with its
// time, speed and weight, which anybody may change at any time.
//
// Layers are evaluated from the highest down. Within a layer clips are blended by their weights, and the lower layers
// get the weight that is left. So a pass that is masked to the upper body lets the legs run on. Additive clips come
// last: they add what differs from their first frame.
//
// A pose never jumps. Whenever the set of clips changes, or a clip's time is set, the bones cross-fade from the pose
// that was last shown. Call Cut() to change at once. Members, such as a widget's colour, always change at once, unless
// they are cross-faded.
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

    // From now on it moves only this object and what hangs below it. Several add up.
    void AddMixingObject(const SceneObject& top);
    bool isPlaying() const { return m_isPlaying; }
    // How often it has gone through, with the part of the round that it is in.
    float normalisedTime() const { return clip->length > 0 ? m_rounds + time / clip->length : 1; }

private:
    friend class ClipPlayer;

    bool m_isPlaying = false;
    bool m_isAtStart = false;  // what happens at its very beginning hasn't been told yet
    float m_rounds = 0;
    std::vector<Ref<SceneObject>> m_mixingObjects;  // none: all
    // For each track of the clip its place among the player's targets.
    static constexpr size_t kNowhere = ~size_t(0);
    std::vector<size_t> m_bones;
    std::vector<size_t> m_members;
    bool m_isBound = false;
};

class ClipPlayer : public Component {
public:
    // --- the clips that it has. Without a name, a clip goes by its own.
    ClipState& AddClip(std::shared_ptr<const Clip> clip, std::string_view name = {});
    void RemoveClip(std::string_view name);
    void RemoveAllClips();
    bool HasClip(std::string_view name) const { return m_states.Contains(name); }
    ClipState* Find(std::string_view name) const;  // none if it has no such clip
    std::vector<std::shared_ptr<const Clip>> clips() const;
    void set_clips(const std::vector<std::shared_ptr<const Clip>>& clips);
    // Which one plays as soon as the player is there.
    std::string firstClip;

    // --- playing. All return false, and say so in the log, if it has no such clip.
    // Ends all others of its layer at once. One that plays already goes on from where it is.
    bool Play(std::string_view name);
    bool PlayFromStart(std::string_view name);
    // Likewise, but what is seen takes that long to get there.
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    void Stop();
    void Stop(std::string_view name);
    void Rewind();
    bool isPlaying() const { return !m_playing.empty(); }
    // What was seen until now is forgotten: the next pose is shown as it is.
    void Cut() { m_isCut = true; }
    // Shows at once exactly where all clips are; otherwise that waits for the frame's pose step.
    void Sample();

protected:
    void OnCreated() override;
    void OnEnabled() override { Cut(); }  // nobody has seen it meanwhile
    void OnPose(const StageTime& time) override;

private:
    // How the clips share something that they move.
    struct Target {
        std::string path;
        Ref<SceneObject> object;
        float left = 0;   // for this layer and those below
        float asked = 0;  // by the clips of this layer
        float total = 0;
    };
    struct BoneTarget : Target {
        bool isOfOneClip = false;  // mostly: nothing is to be mixed
        Vector3 position;          // as the clips have it
        Quaternion rotation;
        Vector3 seenPosition;
        Quaternion seenRotation;
        Vector3 shift;  // from there to where it was seen when the way began
        Quaternion turn;
    };
    struct MemberTarget : Target {
        Ref<Component> component;  // none for members of the object and its transform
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
    void Change(float seconds = kMoment, bool isFade = false);
    void Bind(ClipState& state);
    size_t BoneTargetOf(const std::string& path);
    size_t MemberTargetOf(const Clip::MemberTrack& track);
    bool IsMoved(const ClipState& state, const Ref<SceneObject>& object) const;

    void Advance(ClipState& state, float seconds);
    void FindEvents(const ClipState& state, float from, float to);
    void GoOnFromSeen();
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

    // The way from what was seen to what the clips have.
    static constexpr float kMoment = 0.1f;
    bool m_hasChanged = false;  // what is to be shown, since the last pose
    bool m_isCut = true;
    bool m_isFade = false;      // members go that way, too
    float m_seconds = kMoment;  // that it takes
    float m_left = 0;           // of it, from 1 down to 0
};

}  // namespace hc
