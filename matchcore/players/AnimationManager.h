// Plays a player's clips without showing them: it keeps each clip's time, fires its events, moves the player by its
// root, and answers where root, hand and ball are. Views hear what is played and show the real animation. The base
// layer has one current clip and those that fade out; a clip whose name carries the mixing tag plays on top of it.
//
// Clips may be replaced for a role or a position: that changes the samples, not the name that states ask by.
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

// AnimationManager::IView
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

    // One clip's state. Kept for the whole match once the clip was played.
    struct PlayInfo {
        Name clipName;                       // as asked for, without the mixing tag
        const AnimData* animData = nullptr;  // after replacement; none for a clip without samples
        int32_t keyFrameIndex1 = 0;          // the samples around the real time
        int32_t keyFrameIndex2 = 0;
        IM::Number time;         // not wrapped
        IM::Number blendWeight;  // seconds of fading in, or left of fading out
        IM::Number speed = IM::Number::one;
        bool isPlaying = false;
        bool enableRootMotion = false;
        std::unique_ptr<IM::RootMotion> rootMotion;

        IM::Number realTime() const;  // wrapped, or held at the end
        IM::Number normalizedTime() const;
        void Reset();
    };

    explicit AnimationManager(Player& player);
    ~AnimationManager();

    PlayInfo& Play(Name clip, bool enableRootMotion);
    PlayInfo& CrossFade(Name clip, bool enableRootMotion);
    PlayInfo& CrossFade(Name clip, IM::Number speed, bool enableRootMotion);
    void Stop();
    void SetSpeed(IM::Number speed);  // of the current clip
    void SetSpeed(Name clip, IM::Number speed);
    // Once an update, late.
    void Update(IM::Number deltaTime);

    // The clip on top, else the current one; none when nothing plays.
    PlayInfo* curPlayInfo() const { return m_mixedInfo ? m_mixedInfo : m_curInfo; }
    PlayInfo& GetPlayInfo(Name clip);
    bool IsPlaying(Name clip) { return GetPlayInfo(clip).isPlaying; }
    IM::Number GetSpeed(Name clip) { return GetPlayInfo(clip).speed; }
    IM::Number GetDuration(Name clip) const;  // 0 for a clip without samples
    IM::Number GetFrameRate(Name clip) const;
    IM::RootMotion& GetRootMotion(Name clip);
    Name GetSpecialAction(Name name) const;
    Name GetOriginAction(Name name) const;

    // Where a node of the clip will be at a time of the clip, in the world. False when the clip has no such time.
    // Without a clip it is the one that is played now, which may still be that of the state before.
    bool GetWorldNodePos(SampleNode node, IM::Number time, IM::Vector3& position) const;
    bool GetWorldNodePos(SampleNode node, const PlayInfo& playInfo, IM::Number time, IM::Vector3& position) const;
    // The same in the clip's own space, for any body.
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
    void MoveByRoot();
    SampleNodeData CurrentNode(const PlayInfo& info, SampleNode node) const;

    Player& m_player;
    const NameMap<Name>* m_roleActions;      // clips that his role plays in place of others; may be none
    const NameMap<Name>* m_positionActions;  // and his position
    NameMap<Name> m_roleOrigins;             // the same, the other way round
    NameMap<Name> m_positionOrigins;
    ListenerList<IView> m_listeners;
    NameMap<std::unique_ptr<PlayInfo>> m_infos;
    std::vector<PlayInfo*> m_prevInfos;  // fading out, oldest first
    PlayInfo* m_curInfo = nullptr;
    PlayInfo* m_mixedInfo = nullptr;
    bool m_ignoreCurrent = false;  // what was started in this update begins with the next one
};

}  // namespace hc
