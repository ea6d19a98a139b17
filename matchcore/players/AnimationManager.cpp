/*
 * Play and CrossFade choose which PlayInfo is on the base or mixed layer, and Update then moves
 * the chosen clips forward. In Update, fading clips come first, then the current clip, then the
 * mixed one, and root motion is applied last, from the times just reached. Event triggers run in
 * the middle of this and may call Play, CrossFade or Stop, so the layers can change between two
 * steps. m_ignoreCurrent holds a newly started clip back until the next update. PlayInfo objects
 * are kept by original name, while their samples may come from a special clip.
 */
#include "matchcore/players/AnimationManager.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"

namespace hc {

using IM::Number;
using IM::Quaternion;
using IM::Vector3;

namespace {

bool IsMixing(Name clip) {
    return clip.text().find(CoreConst::MIXING_TAG) != std::string::npos;
}

// A share of 0 gives `a` and a share of 1 gives `b`. With x at 2 and 4, a share of 0.25 gives 2.5.
SampleNodeData Blend(const SampleNodeData& a, const SampleNodeData& b, Number share) {
    return {Vector3::Lerp(a.position, b.position, share), IM::Math::LerpAngle(a.horiAngle, b.horiAngle, share)};
}

// Calculates a node's position and angle at a time of the clip, from the two nearest samples. Returns false if `time`
// is before the first sample or after the last.
bool NodeAt(const AnimData& clip, SampleNode node, Number time, SampleNodeData& result) {
    const auto& samples = clip.sampleDatas;
    // The binary search needs samples in ascending order of time. It finds the first one at or
    // after `time`.
    const auto next = std::lower_bound(samples.begin(), samples.end(), time,
                                       [](const SampleData& sample, Number t) { return sample.time < t; });
    if (next == samples.end()) return false;
    // An exact hit must be handled before the check for the first sample, or a time equal to the
    // first sample's would fail.
    if (next->time == time) {
        result = next->node(node);
        return true;
    }
    if (next == samples.begin()) return false;
    const SampleData& before = *(next - 1);
    // With samples at 0.4 and 0.6 and a time of 0.45, the share is 0.05 / 0.2 = 0.25.
    result = Blend(before.node(node), next->node(node), (time - before.time) / (next->time - before.time));
    return true;
}

}  // namespace

// With a duration of 2 and a time of 5, a looping clip is at 1, while a clip that plays once stays
// at 2.
Number AnimationManager::PlayInfo::realTime() const {
    if (!animData) return Number::zero;
    switch (animData->wrapMode) {
        case AnimationWrapMode::Default:
        case AnimationWrapMode::Once:
            return IM::Math::Min(animData->duration, time);
        case AnimationWrapMode::Loop:
            return time % animData->duration;
        default:
            Debug::LogErrorFormat("Unsupported wrap mode: {0}", animData->wrapMode);
            return Number::zero;
    }
}

// Not wrapped: a loop of 2 seconds at time 5 gives 2.5, so the whole part counts the finished
// rounds.
Number AnimationManager::PlayInfo::normalizedTime() const {
    return animData ? time / animData->duration : Number::zero;
}

// Keeps clipName, animData and rootMotion, so the clip can start again without another look-up or
// allocation.
void AnimationManager::PlayInfo::Reset() {
    speed = Number::one;
    time = blendWeight = Number::zero;
    keyFrameIndex1 = keyFrameIndex2 = 0;
    isPlaying = enableRootMotion = false;
}

AnimationManager::AnimationManager(Player& player)
    : m_player(player)
    , m_roleActions(player.match->tables->specialActions.GetRoleActions(player.m_id()))
    , m_positionActions(player.match->tables->specialActions.GetPositionActions(player.m_position)) {
    // If a special clip replaces several original clips, the last of them is stored as its original.
    for (auto [actions, origins] :
         {std::pair(m_roleActions, &m_roleOrigins), std::pair(m_positionActions, &m_positionOrigins)}) {
        if (!actions) continue;
        for (const auto& [origin, special] : *actions) origins->GetOrAdd(special) = origin;
    }
    // Creates the playback states of all clips now, to avoid allocations during the match.
    const std::vector<Name> clips = player.match->tables->clips.ClipsOf(player.m_bodyType);
    m_infos.Reserve(clips.size());
    // These entries are still blank. GetPlayInfo fills in name and samples on first use and
    // recognises a blank entry by its empty clipName.
    for (Name clip : clips) m_infos.GetOrAdd(clip) = std::make_unique<PlayInfo>();
    // A clip is in the fade-out list at most once, so the number of clips is enough room.
    m_prevInfos.reserve(clips.size());
}

AnimationManager::~AnimationManager() = default;

// The role's table comes before the position's. An entry with an empty name also ends the search:
// it keeps the original clip even if the position has a special one.
Name AnimationManager::GetSpecialAction(Name name) const {
    for (const NameMap<Name>* actions : {m_roleActions, m_positionActions}) {
        const Name* special = actions ? actions->Find(name) : nullptr;
        if (special) return special->empty() ? name : *special;
    }
    return name;
}

// Searches in the same order as GetSpecialAction. A name that isn't a special clip is returned
// unchanged.
Name AnimationManager::GetOriginAction(Name name) const {
    for (const NameMap<Name>* origins : {&m_roleOrigins, &m_positionOrigins}) {
        const Name* origin = origins->Find(name);
        if (origin) return origin->empty() ? name : *origin;
    }
    return name;
}

// A name with the mixing tag and the same name without it lead to one shared PlayInfo. The entries
// are held by pointer, so the returned reference stays valid when the map grows.
AnimationManager::PlayInfo& AnimationManager::GetPlayInfo(Name clip) {
    if (m_curInfo && m_curInfo->clipName == clip && !clip.empty()) return *m_curInfo;  // needs no look-up
    const AnimationSampleManager& samples = m_player.match->tables->clips;
    const Name name = samples.GetBaseName(clip);
    std::unique_ptr<PlayInfo>& info = m_infos.GetOrAdd(name);
    // Clips that weren't in the list at construction get their state here.
    if (!info) info = std::make_unique<PlayInfo>();
    if (info->clipName.empty()) {
        // The name is set even if no samples are found, so a missing clip is looked up and logged
        // just once.
        info->clipName = name;
        info->animData = samples.GetAnimData(m_player.m_bodyType, GetSpecialAction(name));
        m_player.match->tracer->Log(TraceType::BuildPlayInfo, m_player.index, name,
                                    Number::FromInt(info->animData ? 1 : 0));
    }
    return *info;
}

// Reads the tables directly, so asking for a duration or frame rate doesn't fill in a PlayInfo.
const AnimData* AnimationManager::DataOf(Name clip) const {
    return m_player.match->tables->clips.GetAnimData(m_player.m_bodyType, GetSpecialAction(clip));
}

Number AnimationManager::GetDuration(Name clip) const {
    const AnimData* data = DataOf(clip);
    return data ? data->duration : Number::zero;
}

Number AnimationManager::GetFrameRate(Name clip) const {
    const AnimData* data = DataOf(clip);
    return data ? data->frameRate : Number::zero;
}

IM::RootMotion& AnimationManager::GetRootMotion(Name clip) {
    return RootMotionOf(GetPlayInfo(clip));
}

IM::RootMotion& AnimationManager::RootMotionOf(PlayInfo& info) {
    if (!info.rootMotion) info.rootMotion = std::make_unique<IM::RootMotion>(m_player);
    return *info.rootMotion;
}

// ----------------------------------------------------------------------------------------- starting and stopping clips

void AnimationManager::Start(PlayInfo& info, bool enableRootMotion) {
    // The RootMotion must exist before the flag is set, because ApplyRootMotion uses the pointer
    // without a check.
    if (enableRootMotion) RootMotionOf(info);
    info.enableRootMotion = enableRootMotion;
    info.isPlaying = true;
    // Listeners hear the speed before the Play or CrossFade notification, which the caller sends
    // after this method.
    m_listeners.Notify(&IView::SetSpeed, info.clipName, info.speed);
    m_player.match->tracer->Log(TraceType::AnimSetSpeed, m_player.index, info.clipName, info.speed);
}

// Switches without a fade. A mixed clip always restarts and leaves the base layer running. A base
// clip ends the fading clips and the mixed one, but if it is already current, it continues from
// its present time and speed.
AnimationManager::PlayInfo& AnimationManager::Play(Name clip, bool enableRootMotion) {
    const bool isMixing = IsMixing(clip);
    PlayInfo* info = nullptr;
    if (isMixing) {
        if (m_mixedInfo) m_mixedInfo->Reset();
        m_mixedInfo = info = &GetPlayInfo(clip);
        info->Reset();
    } else {
        for (PlayInfo* fading : m_prevInfos) fading->Reset();
        m_prevInfos.clear();
        if (!m_curInfo || m_curInfo->clipName != clip) {
            if (m_curInfo) m_curInfo->Reset();
            m_curInfo = &GetPlayInfo(clip);
            m_curInfo->Reset();
        }
        info = m_curInfo;
        // The mixed layer can hold the same PlayInfo as the base layer, since both forms of the
        // name share it. A reset would then stop the clip that is being started.
        if (m_mixedInfo && m_mixedInfo != info) m_mixedInfo->Reset();
        m_mixedInfo = nullptr;
    }
    Start(*info, enableRootMotion);
    // The view gets the name as passed in, with the mixing tag if there is one, whereas SetSpeed
    // passes clipName.
    m_listeners.Notify(&IView::Play, clip);
    m_player.match->tracer->Log(TraceType::Play, m_player.index, clip);
    m_ignoreCurrent = true;
    return *info;
}

AnimationManager::PlayInfo& AnimationManager::CrossFade(Name clip, bool enableRootMotion) {
    const AnimationBlendConfig& blends = m_player.match->tables->blends;
    PlayInfo* info = nullptr;
    Name lastClip;
    Number length;
    if (IsMixing(clip)) {
        if (m_mixedInfo) lastClip = m_mixedInfo->clipName;
        m_mixedInfo = info = &GetPlayInfo(clip);
        info->Reset();
        Start(*info, enableRootMotion);
    } else {
        if (!m_curInfo || m_curInfo->clipName != clip) {
            // The old clip goes to the end of the list, and the new one is then removed in case it
            // was still fading. Going from run to stand and back to run leaves just stand in the
            // list. So no clip is both current and fading, and back() is the clip that was left
            // last.
            if (m_curInfo) m_prevInfos.push_back(m_curInfo);
            m_curInfo = &GetPlayInfo(clip);
            std::erase(m_prevInfos, m_curInfo);
            m_curInfo->Reset();
        }
        info = m_curInfo;
        Start(*info, enableRootMotion);
        length = CoreConst::CROSS_FADE_LENGTH;
        if (!m_prevInfos.empty()) {
            PlayInfo& last = *m_prevInfos.back();
            lastClip = last.clipName;
            // The weight of a fading clip is the time it has left, so it starts at the full fade
            // length and Update counts it down.
            last.blendWeight = length = blends.GetLength(lastClip, clip);
        }
    }
    // The fade-in starts from nothing, even when the clip was already current and keeps its
    // playing time.
    info->blendWeight = Number::zero;
    m_listeners.Notify(&IView::CrossFade, lastClip, clip, length);
    m_player.match->tracer->Log(TraceType::CrossFade, m_player.index, clip, length);
    m_ignoreCurrent = true;
    return *info;
}

AnimationManager::PlayInfo& AnimationManager::CrossFade(Name clip, Number speed, bool enableRootMotion) {
    PlayInfo& info = CrossFade(clip, enableRootMotion);
    SetSpeed(speed);
    return info;
}

void AnimationManager::Stop() {
    for (PlayInfo* fading : m_prevInfos) fading->Reset();
    m_prevInfos.clear();
    if (PlayInfo* info = curPlayInfo()) info->Reset();
    m_curInfo = m_mixedInfo = nullptr;
    m_listeners.Notify(&IView::Stop);
}

void AnimationManager::SetSpeed(Number speed) {
    PlayInfo* info = curPlayInfo();
    if (!info) return;
    info->speed = speed;
    m_listeners.Notify(&IView::SetSpeed, info->clipName, speed);
}

// Also accepts a clip that isn't playing. But Reset puts the speed back to 1 when such a clip
// starts, so call this after starting it.
void AnimationManager::SetSpeed(Name clip, Number speed) {
    PlayInfo& info = GetPlayInfo(clip);
    info.speed = speed;
    m_listeners.Notify(&IView::SetSpeed, info.clipName, speed);
}

// ------------------------------------------------------------------------------------------------------------- updates

void AnimationManager::Update(Number deltaTime) {
    // A clip's event may start another clip, so each step below reads the current clips again.
    for (size_t i = 0; i < m_prevInfos.size(); ++i) {
        // An index is used because an event may add to or clear the list during the loop, which
        // would invalidate an iterator.
        PlayInfo& fading = *m_prevInfos[i];
        // In the update of a start the weights stand still, so fade-out and fade-in begin together
        // in the next one.
        if (!m_ignoreCurrent) fading.blendWeight -= deltaTime;
        Advance(fading, deltaTime);
    }
    // Also removes fading clips that came to their end in Advance, since Reset sets their weight
    // to zero.
    std::erase_if(m_prevInfos, [](PlayInfo* fading) {
        if (fading->blendWeight > Number::zero) return false;
        fading->Reset();
        return true;
    });
    // The flag is read again here because an event of a fading clip may just have started a new
    // current clip.
    if (m_curInfo && !m_ignoreCurrent) {
        PlayInfo& current = *m_curInfo;
        Advance(current, deltaTime);
        const Name from = m_prevInfos.empty() ? Name() : m_prevInfos.back()->clipName;
        // The weight grows in seconds up to the fade length. With a length of 0.2, a weight of
        // 0.15 and an update of 0.1, it stops at 0.2.
        current.blendWeight = IM::Math::Min(m_player.match->tables->blends.GetLength(from, current.clipName),
                                            current.blendWeight + deltaTime);
    }
    if (m_mixedInfo && !m_ignoreCurrent) {
        PlayInfo& mixed = *m_mixedInfo;
        Advance(mixed, deltaTime);
        mixed.blendWeight = Number::zero;
    }
    m_ignoreCurrent = false;
    for (PlayInfo** layer : {&m_curInfo, &m_mixedInfo}) {
        // Advance resets a clip that has ended, which clears isPlaying. A base clip that ends here
        // is gone before ApplyRootMotion, so it moves the player no further.
        if (!*layer || (*layer)->isPlaying) continue;
        (*layer)->Reset();
        *layer = nullptr;
    }
    ApplyRootMotion();
}

void AnimationManager::Advance(PlayInfo& info, Number deltaTime) {
    if (!info.animData) {  // a clip without samples ends immediately
        info.Reset();
        return;
    }
    const AnimData& clip = *info.animData;
    const Number before = info.realTime();
    const Number old = info.time;
    // The time moves before the events fire, so triggers already see the new time.
    info.time = old + deltaTime * info.speed;
    if (!clip.eventDatas.empty()) FireEvents(info, deltaTime);
    // Uses info.time as the events left it, so a clip that an event set back isn't taken for
    // finished. With a duration of 1, a start at 0.95 and a step of 0.1, `reached` is 1.05 and the
    // clip ends. A clip that runs backward ends at 0.
    const Number reached = before + (info.time - old);
    if (clip.wrapMode != AnimationWrapMode::Loop && (reached <= Number::zero || reached >= clip.duration)) info.Reset();

    // Clips mostly play forward, so the search starts at the previous sample.
    const auto& samples = clip.sampleDatas;
    const Number time = info.realTime();
    const int32_t last = static_cast<int32_t>(samples.size()) - 1;
    if (samples[0].time > time) return;
    // After a loop wraps or a clip runs backward, the old index is too late, and the search starts
    // from the first sample.
    int32_t at = samples[static_cast<size_t>(info.keyFrameIndex1)].time <= time ? info.keyFrameIndex1 : 0;
    while (at < last && samples[static_cast<size_t>(at) + 1].time <= time) ++at;
    info.keyFrameIndex1 = at;
    // On the last sample both indices are equal, which CurrentNode checks to avoid dividing by
    // zero.
    info.keyFrameIndex2 = std::min(at + 1, last);
}

void AnimationManager::FireEvents(PlayInfo& info, Number deltaTime) {
    const Number now = info.realTime();
    const Number step = deltaTime * info.speed;
    const Number from = now - step;
    const bool isBackward = info.speed < Number::zero;
    // Events between `from` and `now` are due. When a looping clip starts again, `now` is close to 0 and `from` is
    // negative. So events at the end of the clip are skipped if the last update didn't reach them.
    const auto isDue = [=](Number time) {
        // The range below leaves out its start, so an event at time 0 needs this case to fire in
        // the clip's first step.
        if (from == Number::zero && time == Number::zero) return true;
        // An event on a boundary fires once: at 0.2 it belongs to the step from 0.1 to 0.2, not to
        // the one from 0.2 to 0.3.
        if (from <= now) return from < time && time <= now;
        if (isBackward) return now <= time && time < from;
        return time <= now || time > from;
    };
    const auto signOf = [](Number n) { return (n > Number::zero) - (n < Number::zero); };
    for (const AnimEventData& event : info.animData->eventDatas) {
        if (!isDue(event.time)) continue;
        const auto* trigger = m_player.eventHandler->GetEventTrigger(event.funcName);
        if (!trigger) continue;
        // Remembered before the call, because the trigger may change the speed.
        const Number speed = info.speed;
        (*trigger)(event);
        // If an event stops or reverses the clip, set the clip back to the time of that event, and skip the other
        // events of this update.
        if (info.speed != speed && signOf(info.speed) != signOf(speed)) {
            // Subtracts the overshoot instead of assigning the event's time, so the finished
            // rounds of a loop stay counted. In a loop of 2 seconds at time 2.5, an event at 0.4
            // sets the time to 2.4.
            info.time -= info.realTime() - event.time;
            break;
        }
    }
}

// Moves the player by the base layer alone; the mixed clip contributes nothing.
void AnimationManager::ApplyRootMotion() {
    if (!m_curInfo) return;
    const auto apply = [this](const PlayInfo& info, Number share) {
        if (!info.enableRootMotion || !info.animData) return;
        const SampleNodeData root = CurrentNode(info, SampleNode::Root);
        info.rootMotion->Apply(root.position, root.horiAngle, share);
    };
    const PlayInfo* last = m_prevInfos.empty() ? nullptr : m_prevInfos.back();
    // Root motion is blended if the clip left last has less time remaining than the fade takes.
    // With a fade of 0.2 and a duration of 1, that holds at time 0.9 but not at 0.5, where the new
    // clip moves the player alone.
    const bool isBlending = last && last->animData &&
                            m_player.match->tables->blends.GetLength(last->clipName, m_curInfo->clipName) >
                                last->animData->duration - last->time;
    if (!isBlending) {
        apply(*m_curInfo, Number::one);
        return;
    }
    // Weights of 0.05 for the current clip and 0.15 for a fading one give shares of 0.25 and 0.75.
    // Clips without root motion count in the total too, so their share of the movement is simply
    // missing.
    Number total = m_curInfo->blendWeight;
    for (const PlayInfo* fading : m_prevInfos) total += fading->blendWeight;
    for (const PlayInfo* fading : m_prevInfos) {
        if (fading->blendWeight > Number::zero) apply(*fading, fading->blendWeight / total);
    }
    apply(*m_curInfo, m_curInfo->blendWeight / total);
}

SampleNodeData AnimationManager::CurrentNode(const PlayInfo& info, SampleNode node) const {
    const auto& samples = info.animData->sampleDatas;
    const SampleData& a = samples[static_cast<size_t>(info.keyFrameIndex1)];
    const SampleData& b = samples[static_cast<size_t>(info.keyFrameIndex2)];
    if (info.keyFrameIndex1 == info.keyFrameIndex2) return a.node(node);
    return Blend(a.node(node), b.node(node), (info.realTime() - a.time) / (b.time - a.time));
}

// ------------------------------------------------------------------------------------------------------ node positions

bool AnimationManager::GetNodePosition(core::BodyType bodyType, SampleNode node, Name clip, Number time,
                                       Vector3& position) const {
    // The clip is taken as named. Replacement by a special clip doesn't happen here, so the caller
    // must pass the name whose samples he wants.
    const AnimData* data = m_player.match->tables->clips.GetAnimData(bodyType, clip);
    SampleNodeData found;
    const bool isFound = data && NodeAt(*data, node, time, found);
    position = found.position;
    return isFound;
}

bool AnimationManager::GetWorldNodePos(SampleNode node, Number time, Vector3& position) const {
    const PlayInfo* info = curPlayInfo();
    if (info) return GetWorldNodePos(node, *info, time, position);
    position = Vector3::zero;
    return false;
}

bool AnimationManager::GetWorldNodePos(SampleNode node, const PlayInfo& info, Number time, Vector3& position) const {
    position = Vector3::zero;
    SampleNodeData then;
    SampleNodeData now;
    // info.time is not wrapped, so the call fails once a loop has run past its last sample.
    if (!info.animData || !NodeAt(*info.animData, SampleNode::Root, time, then) ||
        !NodeAt(*info.animData, SampleNode::Root, info.time, now)) {
        return false;
    }
    if (node == SampleNode::Root) {
        // Adds the root's path between now and then, turned to the player's facing. If the root
        // goes from z = 1 to z = 1.6, the result is 0.6 ahead of him.
        position = m_player.position() + m_player.rotation() * (then.position - now.position);
        return true;
    }
    SampleNodeData found;
    if (!NodeAt(*info.animData, node, time, found)) return false;
    // The node's offset is relative to the root: it gets the preset rotation first, then the
    // root's horizontal angle, then the player's rotation. The scale applies to this offset and
    // not to the root's path.
    const Quaternion upright = Quaternion::Euler(Number::zero, then.horiAngle, Number::zero) * Player::PRESET_ROOT_ROT;
    position =
        m_player.position() + m_player.rotation() * (then.position + upright * found.position * m_player.scale());
    return true;
}

}  // namespace hc
