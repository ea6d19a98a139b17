// Simulates a player's animation without drawing it: it advances his clips, triggers their events, moves him by their
// root motion, and calculates where his root, hand and ball are. Views listen to it and play the visible animation.
// The base layer has one current clip and the clips that fade out. A clip whose name has the mixing tag plays on top.
//
// A player's role (his character) or his position may replace clips by special ones. States still use the original
// name; only the samples differ.
#pragma once

#include <memory>
#include <vector>

#include "base/ListenerList.h"
#include "base/NameMap.h"
#include "matchcore/fixmath/RootMotion.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;
class PlayerActionEventHandler;
enum class SampleNode : int32_t;
struct AnimData;
struct SampleNodeData;

// Listens to an AnimationManager. Also called AnimationManager::IView.
class IAnimationView : public Listener {
public:
    virtual void Play(Name clip) {}
    virtual void CrossFade(Name lastClip, Name newClip, IM::Number length) {}  // lastClip may be empty
    virtual void Stop() {}
    virtual void SetTime(Name clip, IM::Number time) {}
    virtual void SetSpeed(Name clip, IM::Number speed) {}
};

class AnimationManager {
public:
    using IView = IAnimationView;

    // The playback state of one clip. Exists as long as the AnimationManager.
    struct PlayInfo {
        Name clipName;                       // the original name, without the mixing tag
        const AnimData* animData = nullptr;  // samples of the clip or its replacement; nullptr if there are none
        int32_t keyFrameIndex1 = 0;          // last sample before realTime(); keyFrameIndex2 is the next
        int32_t keyFrameIndex2 = 0;
        IM::Number time;         // playing time in seconds; not reset when a loop repeats
        IM::Number blendWeight;  // seconds of fade-in so far, or of fade-out left
        IM::Number speed = IM::Number::one;
        bool isPlaying = false;
        bool enableRootMotion = false;
        std::unique_ptr<IM::RootMotion> rootMotion;

        IM::Number realTime() const;  // seconds within the clip: wraps in a loop, otherwise stops at the end
        IM::Number normalizedTime() const;
        void Reset();
    };

    explicit AnimationManager(Player& player);
    ~AnimationManager();

    PlayInfo& Play(Name clip, bool enableRootMotion);
    PlayInfo& CrossFade(Name clip, bool enableRootMotion);
    PlayInfo& CrossFade(Name clip, IM::Number speed, bool enableRootMotion);
    void Stop();
    void SetSpeed(IM::Number speed);  // of curPlayInfo()
    void SetSpeed(Name clip, IM::Number speed);
    // Advances the clips. Called once per update, in the late update.
    void Update(IM::Number deltaTime);

    // Returns the clip that plays on top, or else the base layer's current clip; nullptr if nothing plays.
    PlayInfo* curPlayInfo() const { return m_mixedInfo ? m_mixedInfo : m_curInfo; }
    PlayInfo& GetPlayInfo(Name clip);
    bool IsPlaying(Name clip) { return GetPlayInfo(clip).isPlaying; }
    IM::Number GetSpeed(Name clip) { return GetPlayInfo(clip).speed; }
    IM::Number GetDuration(Name clip) const;  // seconds; 0 for a clip without samples
    IM::Number GetFrameRate(Name clip) const;
    IM::RootMotion& GetRootMotion(Name clip);
    Name GetSpecialAction(Name name) const;
    Name GetOriginAction(Name name) const;

    // Calculates where a node will be in the world when the clip reaches `time`. For all nodes except Root, the result
    // is only right until the clip begins to move the player: after that, his movement so far counts twice. Returns
    // false if the clip has no samples for that time. If `playInfo` is omitted, curPlayInfo() is used, which may still
    // be the clip of the previous state.
    bool GetWorldNodePos(SampleNode node, IM::Number time, IM::Vector3& position) const;
    bool GetWorldNodePos(SampleNode node, const PlayInfo& playInfo, IM::Number time, IM::Vector3& position) const;
    // Finds a node's position at a time of a clip, in the clip's local space, for any body type. Returns false if the
    // clip has no samples for that time.
    bool GetNodePosition(core::BodyType bodyType, SampleNode node, Name clip, IM::Number time,
                         IM::Vector3& position) const;

    void AddListener(IView* view, int priority) { m_listeners.AddListener(view, priority); }
    void RemoveListener(IView* view) { m_listeners.RemoveListener(view); }

private:
    const AnimData* DataOf(Name clip) const;
    IM::RootMotion& RootMotionOf(PlayInfo& info);
    void Start(PlayInfo& info, bool enableRootMotion);
    void Advance(PlayInfo& info, IM::Number deltaTime);
    void FireEvents(PlayInfo& info, IM::Number deltaTime);
    void ApplyRootMotion();
    SampleNodeData CurrentNode(const PlayInfo& info, SampleNode node) const;

    Player& m_player;
    const NameMap<Name>* m_roleActions;      // special clips of the player's role, by original clip; may be nullptr
    const NameMap<Name>* m_positionActions;  // special clips of his position, by original clip; may be nullptr
    NameMap<Name> m_roleOrigins;             // original clip for each special clip of the role
    NameMap<Name> m_positionOrigins;         // original clip for each special clip of the position
    ListenerList<IView> m_listeners;
    NameMap<std::unique_ptr<PlayInfo>> m_infos;
    std::vector<PlayInfo*> m_prevInfos;  // clips that fade out, oldest first
    PlayInfo* m_curInfo = nullptr;
    PlayInfo* m_mixedInfo = nullptr;
    bool m_ignoreCurrent = false;  // whether a clip was started in this update; it advances from the next update on
};

}  // namespace hc
