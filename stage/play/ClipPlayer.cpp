/*
 * Poses the object's bones and sets members from all clips that play. States are bound to shared
 * targets, so clips that move the same bone meet in one place. OnPose() advances the clips, mixes
 * their pose, shows it, ends finished clips and then calls the events. A cross-fade doesn't keep
 * the old clip running: it only keeps the difference between the last shown pose and the new
 * clips' pose, and lets it shrink to nothing. Starting or ending a clip therefore just notes a
 * change, and the next OnPose() measures that difference.
 */
#include "stage/play/ClipPlayer.h"

#include <algorithm>

#include "base/ClassInfo.h"
#include "base/Debug.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Interpolates between two samples of a track. A single sample holds for the whole clip.
template <class T, class MixTwo>
T SampleAt(const std::vector<T>& samples, float place, MixTwo mix) {
    // There must be at least one sample, or size() - 1 would wrap around. A place of 2.25 mixes
    // samples 2 and 3 with a part of 0.25. At the last sample the part is 0, so nothing beyond it
    // is read.
    const float held = std::clamp(place, 0.0f, static_cast<float>(samples.size() - 1));
    const auto index = static_cast<size_t>(held);
    const float part = held - static_cast<float>(index);
    return part > 0 ? mix(samples[index], samples[index + 1], part) : samples[index];
}

Vector3 PositionAt(const Clip::BoneTrack& bone, float place) {
    return SampleAt(bone.positions, place, [](const Vector3& a, const Vector3& b, float t) { return Lerp(a, b, t); });
}

// Doesn't normalise, so that several rotations can be summed first. With a sum of zero the dot
// product is 0, and the first rotation is added with its own sign.
void Add(Quaternion& sum, const Quaternion& q, float weight) {
    // q and -q are the same rotation: takes the one that is closer to the sum.
    const float w = Dot(sum, q) < 0 ? -weight : weight;
    sum = {sum.x + q.x * w, sum.y + q.y * w, sum.z + q.z * w, sum.w + q.w * w};
}

// Linear interpolation will do, since samples lie close together.
Quaternion Mix(const Quaternion& a, const Quaternion& b, float t) {
    Quaternion mixed = {a.x * (1 - t), a.y * (1 - t), a.z * (1 - t), a.w * (1 - t)};
    Add(mixed, b, t);
    return mixed.Normalized();
}

Quaternion RotationAt(const Clip::BoneTrack& bone, float place) {
    return SampleAt(bone.rotations, place, Mix);
}

}  // namespace

void ClipState::AddToMask(const SceneObject& top) {
    m_mask.emplace_back(top);
    m_isBound = false;
}

// --- adding and removing clips

ClipState& ClipPlayer::AddClip(std::shared_ptr<const Clip> clip, std::string_view name) {
    if (!clip) throw ArgumentError(Format("{0}: there is no clip to add.", *this));
    // A copy, because `name` may point into the state that RemoveClip() destroys.
    const std::string key(name.empty() ? std::string_view(clip->name) : name);
    RemoveClip(key);
    return *m_states.InsertOrAssign(key, std::make_unique<ClipState>(key, std::move(clip)));
}

void ClipPlayer::RemoveClip(std::string_view name) {
    ClipState* const state = Find(name);
    if (!state) return;
    // m_playing holds plain pointers, so a state must leave it before it is destroyed.
    End(*state);
    m_states.Erase(name);
}

void ClipPlayer::RemoveAllClips() {
    Stop();
    m_states.Clear();
}

ClipState* ClipPlayer::Find(std::string_view name) const {
    const auto* const found = m_states.Find(name);
    return found ? found->get() : nullptr;
}

ClipState* ClipPlayer::Need(std::string_view name) const {
    ClipState* const state = Find(name);
    if (!state) Debug::LogErrorFormat("{0} has no clip \"{1}\".", *this, name);
    return state;
}

std::vector<std::shared_ptr<const Clip>> ClipPlayer::clips() const {
    std::vector<std::shared_ptr<const Clip>> list;
    for (const auto& [name, state] : m_states) list.push_back(state->clip);
    return list;
}

void ClipPlayer::set_clips(const std::vector<std::shared_ptr<const Clip>>& clips) {
    RemoveAllClips();
    for (const auto& clip : clips) AddClip(clip);
}

// --- playing

void ClipPlayer::OnCreated() {
    if (!firstClip.empty()) Play(firstClip);
}

// The common part of Play(), PlayFromStart() and CrossFade(). Other clips of the same layer end,
// whereas other layers go on.
ClipState* ClipPlayer::Begin(std::string_view name, float seconds, bool isFade) {
    ClipState* const state = Need(name);
    if (!state) return nullptr;
    for (size_t i = m_playing.size(); i-- > 0;) {
        if (m_playing[i] != state && m_playing[i]->layer == state->layer) End(*m_playing[i]);
    }
    Start(*state);
    // Comes after the End() calls, which call Change() with its default values. These would
    // otherwise replace the wanted ones.
    Change(seconds, isFade);
    return state;
}

bool ClipPlayer::Play(std::string_view name) {
    return Begin(name, kDefaultFade, false) != nullptr;
}

bool ClipPlayer::PlayFromStart(std::string_view name) {
    ClipState* const state = Begin(name, kDefaultFade, false);
    if (!state) return false;
    // Start() doesn't touch the time of a clip that is playing already. The flag makes Advance()
    // find events at time 0 again.
    state->time = 0;
    state->m_isAtStart = true;
    return true;
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
    // OnPose() divides by the fade's seconds, so 0 must not get there. Play() uses the default
    // fade instead, which smooths bones but lets members jump.
    return seconds > 0 ? Begin(name, seconds, true) != nullptr : Play(name);
}

void ClipPlayer::Stop() {
    while (!m_playing.empty()) End(*m_playing.back());
}

void ClipPlayer::Stop(std::string_view name) {
    if (ClipState* const state = Find(name)) End(*state);
}

void ClipPlayer::Rewind() {
    for (ClipState* state : m_playing) state->time = 0;
    Change();
}

void ClipPlayer::Sample() {
    m_left = 0;
    m_hasChanged = m_isCut = false;
    MixClips();
    Show();
}

void ClipPlayer::Start(ClipState& state) {
    Bind(state);
    if (state.m_isPlaying) return;
    state.m_isPlaying = true;
    state.m_isAtStart = state.speed > 0;
    state.m_rounds = 0;
    state.time = state.speed < 0 ? state.clip->length : 0;
    m_playing.push_back(&state);
}

void ClipPlayer::End(ClipState& state) {
    if (!std::exchange(state.m_isPlaying, false)) return;
    std::erase(m_playing, &state);
    Change();
}

// Only takes notes for the next OnPose(). After several changes in one frame, there is a single
// cross-fade with the last caller's values.
void ClipPlayer::Change(float seconds, bool isFade) {
    m_hasChanged = true;
    m_seconds = seconds;
    m_isFade = isFade;
}

// --- binding clips to objects and members

void ClipPlayer::Bind(ClipState& state) {
    if (state.m_isBound) return;
    state.m_bones.clear();
    state.m_members.clear();
    for (const Clip::BoneTrack& bone : state.clip->bones) {
        const size_t target = BoneTargetOf(bone.path);
        // Targets are stored as indices, because m_bones may move in memory when it grows. Each
        // track gets an entry, if only kNowhere, so that entry i belongs to track i of the clip.
        state.m_bones.push_back(IsInMask(state, m_bones[target].object) ? target : ClipState::kNowhere);
    }
    for (const Clip::MemberTrack& track : state.clip->members) {
        const size_t target = MemberTargetOf(track);
        state.m_members.push_back(IsInMask(state, m_members[target].object) ? target : ClipState::kNowhere);
    }
    state.m_isBound = true;
}

bool ClipPlayer::IsInMask(const ClipState& state, const Ref<SceneObject>& moved) const {
    if (!moved) return false;
    const auto holds = [&](const Ref<SceneObject>& top) { return top && moved->IsBelow(*top); };
    return state.m_mask.empty() || std::any_of(state.m_mask.begin(), state.m_mask.end(), holds);
}

size_t ClipPlayer::BoneTargetOf(const std::string& path) {
    for (size_t i = 0; i < m_bones.size(); ++i) {
        if (m_bones[i].path == path) return i;
    }
    BoneTarget& target = m_bones.emplace_back();
    target.path = path;
    target.object = object().Find(path);
    if (target.object) {
        // The pose before the first clip counts as seen, so the first cross-fade starts from it.
        target.seenPosition = target.object->transform.localPosition();
        target.seenRotation = target.object->transform.localRotation();
    }
    return m_bones.size() - 1;
}

size_t ClipPlayer::MemberTargetOf(const Clip::MemberTrack& track) {
    for (size_t i = 0; i < m_members.size(); ++i) {
        if (m_members[i].path == track.path && m_members[i].member == track.member) return i;
    }
    MemberTarget& target = m_members.emplace_back();
    target.path = track.path;
    target.member = track.member;
    SceneObject* const found = object().Find(track.path);
    const SceneObject::Described described = found ? found->GetDescribed(track.className) : SceneObject::Described();
    if (described.info) {
        target.object = found;
        target.component = found->GetComponent(track.className);
        target.self = described.self;
        described.info->FindMember(track.name, target.self);
    }
    return m_members.size() - 1;
}

// --- posing in each frame

void ClipPlayer::OnPose(const StageTime& time) {
    // Goes on if there are bones but no clips: Show() then holds them in their last pose.
    if (m_playing.empty() && m_bones.empty()) return;
    // Must precede Advance(), so that the difference is measured before the clips move on.
    if (m_hasChanged || m_isCut) StartCrossFade();
    for (ClipState* state : m_playing) Advance(*state, time.seconds());
    // Falls from 1 to 0 during the fade. With 0.5 seconds, a frame of 0.05 seconds takes off 0.1.
    m_left = std::max(0.0f, m_left - time.seconds() / m_seconds);
    MixClips();
    Show();
    // Ends the clips that play once and have reached their last pose. If only one clip plays, it stays until the
    // cross-fade into it is complete. Otherwise, the bones would stop before they reach its last pose.
    const bool isSeen = m_left == 0 || m_playing.size() > 1;
    for (size_t i = m_playing.size(); i-- > 0;) {
        ClipState* const state = m_playing[i];
        const bool isAtEnd = state->speed > 0   ? state->time >= state->clip->length
                             : state->speed < 0 ? state->time <= 0
                                                : false;
        // Clips with Hold stay in the list at their last pose. End() requests a cross-fade to
        // whatever remains.
        if (isAtEnd && isSeen && state->wrap == ClipWrap::Once) End(*state);
    }
    // Events come last, because their handlers may change everything here.
    for (const DueEvent& due : std::exchange(m_events, {})) {
        std::vector<std::string_view> arguments;
        if (due.event->text) arguments.push_back(*due.event->text);
        object().CallAll(due.event->function, arguments);
    }
}

void ClipPlayer::Advance(ClipState& state, float seconds) {
    const float length = state.clip->length;
    const float from = state.time;
    const float to = from + state.speed * seconds;
    if (state.wrap == ClipWrap::Loop && length > 0 && (to >= length || to < 0)) {
        // With a length of 1, a step from 0.9 to 1.2 completes 1 round and ends at 0.2. Backward,
        // from 0.1 to -0.2, floor() gives -1 and the time becomes 0.8.
        const float rounds = std::floor(to / length);
        state.time = to - rounds * length;
        state.m_rounds += rounds;
        // Collects in two parts: up to the clip's edge, then from the other edge to the new time.
        // The limits -1 and length + 1 lie outside the clip, so that events exactly at 0 or at its
        // end are included.
        FindEvents(state, from, to < 0 ? -1 : length);
        FindEvents(state, to < 0 ? length + 1 : -1, state.time);
    } else {
        state.time = std::clamp(to, 0.0f, length);
        // FindEvents() leaves out `from` itself, so the first step starts at -1 to include events
        // at time 0.
        FindEvents(state, state.m_isAtStart ? -1 : from, state.time);
    }
    state.m_isAtStart = false;
}

// Collects the events after `from`, up to and including `to`. If the clip plays backward, the latest event comes first.
void ClipPlayer::FindEvents(const ClipState& state, float from, float to) {
    const std::vector<Clip::Event>& events = state.clip->events;
    if (from <= to) {
        for (const Clip::Event& event : events) {
            // An event on the border of two frames is found once: at 0.6, it belongs to the step
            // from 0.5 to 0.6, not to the one from 0.6 to 0.7.
            if (event.time > from && event.time <= to) m_events.push_back({state.clip, &event});
        }
    } else {
        for (auto event = events.rbegin(); event != events.rend(); ++event) {
            if (event->time < from && event->time >= to) m_events.push_back({state.clip, &*event});
        }
    }
}

// Starts a cross-fade, unless Cut() was called. Stores how the last shown pose differs from the clips' current pose.
// Show() then lets this difference fade away.
void ClipPlayer::StartCrossFade() {
    m_hasChanged = false;
    m_left = std::exchange(m_isCut, false) ? 0 : 1;
    if (m_left == 0) return;
    MixClips();
    for (BoneTarget& bone : m_bones) {
        // If the bone was seen at 10 and the clips put it at 4, the shift is 6. With half the fade
        // left, Show() adds 3 to the clips' position. The seen pose includes the rest of an
        // earlier fade, so interrupting one causes no jump.
        bone.shift = bone.seenPosition - bone.position;
        bone.turn = bone.seenRotation * bone.rotation.Inverse();
    }
    for (MemberTarget& member : m_members) {
        // Members fade only if CrossFade() asked for it and this player has set them before.
        // Otherwise they jump.
        member.shift = m_isFade && member.isSeen ? member.seenNumbers - member.numbers : Vector4();
    }
}

// Works out the clips' pose at their current times, without the cross-fade. Higher layers come
// first, and lower ones get what these leave. Additive clips come last, on the finished pose.
void ClipPlayer::MixClips() {
    for (BoneTarget& bone : m_bones) {
        bone.left = 1;
        bone.total = bone.asked = 0;
        bone.position = {};
        // Zero instead of the identity, because the weighted rotations are summed up in it.
        bone.rotation = {0, 0, 0, 0};
    }
    for (MemberTarget& member : m_members) {
        member.left = 1;
        member.total = member.asked = 0;
        member.numbers = {};
        member.step = nullptr;
    }
    for (ClipState* state : m_playing) Bind(*state);
    // Sorts only if necessary, because sorting allocates memory, and the clips are usually in order already.
    const auto isHigher = [](const ClipState* a, const ClipState* b) { return a->layer > b->layer; };
    if (!std::ranges::is_sorted(m_playing, isHigher)) std::ranges::stable_sort(m_playing, isHigher);
    for (size_t first = 0; first < m_playing.size();) {
        size_t last = first;
        while (last < m_playing.size() && m_playing[last]->layer == m_playing[first]->layer) ++last;
        MixLayer(first, last);
        first = last;
    }
    for (BoneTarget& bone : m_bones) {
        // A bone that no clip moves stays as it is.
        if (bone.total <= 0) {
            bone.position = bone.seenPosition;
            bone.rotation = bone.seenRotation;
        } else if (!bone.isOfOneClip) {
            // The weights needn't add up to 1: a single clip of weight 0.5 gives half its
            // position, and dividing by the total of 0.5 restores it.
            bone.position *= 1 / bone.total;
            bone.rotation = bone.rotation.Normalized();
        }
    }
    for (MemberTarget& member : m_members) {
        if (member.total > 0) member.numbers *= 1 / member.total;
    }
    for (const ClipState* state : m_playing) {
        if (state->blend == ClipBlend::Additive) AddOnTop(*state);
    }
}

// The first pass sums up the weights for each target, the second hands out the shares. Weights of
// 1 and 1 become 0.5 each, whereas 0.3 and 0.2 stay as they are and leave 0.5 to lower layers.
void ClipPlayer::MixLayer(size_t first, size_t last) {
    const auto forEach = [&](auto&& step) {
        for (size_t i = first; i < last; ++i) {
            const ClipState& state = *m_playing[i];
            if (state.blend == ClipBlend::Mix && state.weight > 0) step(state, state.weight);
        }
    };
    forEach([this](const ClipState& state, float weight) {
        for (const size_t target : state.m_bones) {
            if (target != ClipState::kNowhere) m_bones[target].asked += weight;
        }
        for (const size_t target : state.m_members) {
            if (target != ClipState::kNowhere) m_members[target].asked += weight;
        }
    });
    forEach([this](const ClipState& state, float weight) {
        AddBones(state, weight);
        AddMembers(state, weight);
    });
    const auto close = [](Target& target) {
        target.left *= 1 - std::min(1.0f, target.asked);
        target.asked = 0;
    };
    for (BoneTarget& bone : m_bones) close(bone);
    for (MemberTarget& member : m_members) close(member);
}

void ClipPlayer::AddBones(const ClipState& state, float weight) {
    const float place = state.time * state.clip->sampleRate;
    for (size_t i = 0; i < state.m_bones.size(); ++i) {
        if (state.m_bones[i] == ClipState::kNowhere) continue;
        BoneTarget& target = m_bones[state.m_bones[i]];
        const float share = weight / std::max(1.0f, target.asked) * target.left;
        if (share <= 0) continue;
        const Clip::BoneTrack& bone = state.clip->bones[i];
        // A full share means that this clip alone decides the pose. It is then taken as it is, and
        // MixClips() needn't normalise it.
        target.isOfOneClip = share == 1;
        if (target.isOfOneClip) {
            target.position = PositionAt(bone, place);
            target.rotation = RotationAt(bone, place);
        } else {
            target.position += PositionAt(bone, place) * share;
            Add(target.rotation, RotationAt(bone, place), share);
        }
        target.total += share;
    }
}

void ClipPlayer::AddMembers(const ClipState& state, float weight) {
    for (size_t i = 0; i < state.m_members.size(); ++i) {
        if (state.m_members[i] == ClipState::kNowhere) continue;
        MemberTarget& target = m_members[state.m_members[i]];
        const float share = weight / std::max(1.0f, target.asked) * target.left;
        if (share <= 0) continue;
        const Clip::MemberTrack& track = state.clip->members[i];
        target.hasNumbers = !track.numbers.empty();
        float* const numbers = &target.numbers.x;
        for (size_t part = 0; part < track.numbers.size(); ++part) {
            numbers[part] += track.numbers[part].At(state.time) * share;
        }
        // A value that can't be blended is taken from a single clip: the last one whose share is at least as large as
        // the sum of the shares before it.
        if (share >= target.total) {
            // The last step in the list that has been reached wins, so keys must be written in
            // order of time. Before the first one, this clip contributes no value.
            for (const Clip::MemberTrack::Step& step : track.steps) {
                if (step.time <= state.time) target.step = step.value.get();
            }
        }
        target.total += share;
    }
}

void ClipPlayer::AddOnTop(const ClipState& state) {
    const float place = state.time * state.clip->sampleRate;
    for (size_t i = 0; i < state.m_bones.size(); ++i) {
        // Skips bones that are moved only by additive clips. No other clip resets such a bone in each frame, so the
        // changes would add up.
        BoneTarget* const target = state.m_bones[i] == ClipState::kNowhere ? nullptr : &m_bones[state.m_bones[i]];
        if (!target || target->total <= 0) continue;
        const Clip::BoneTrack& bone = state.clip->bones[i];
        // The change since the clip's first sample, so an additive clip adds nothing at time 0.
        // Only bones are handled here: members in additive clips have no effect.
        const Quaternion change = bone.rotations.front().Inverse() * RotationAt(bone, place);
        target->position += (PositionAt(bone, place) - bone.positions.front()) * state.weight;
        target->rotation = (target->rotation * Mix(Quaternion::identity, change, state.weight)).Normalized();
    }
}

void ClipPlayer::Show() {
    for (BoneTarget& bone : m_bones) {
        SceneObject* const moved = bone.object.get();
        if (!moved) continue;
        bone.seenPosition = bone.position;
        bone.seenRotation = bone.rotation;
        if (m_left > 0 && bone.total > 0) {
            bone.seenPosition += bone.shift * m_left;
            // The turn is applied from the left, as StartCrossFade() defined it: while m_left is 1
            // and the clips haven't moved on, the result is the rotation seen last.
            bone.seenRotation = (Mix(Quaternion::identity, bone.turn, m_left) * bone.rotation).Normalized();
        }
        moved->transform.set_local(bone.seenPosition, bone.seenRotation, moved->transform.localScale());
    }

    for (MemberTarget& member : m_members) {
        // Unlike bones, members that no clip sets are left alone, so other code can change them.
        if (member.total <= 0 || !member.object) continue;
        // Skips members of a component that was destroyed before its object.
        const bool isOfComponent = member.component.id() != RefId();
        if (isOfComponent && !member.component) continue;
        if (member.step) {
            // The setter gets a copy, because it may end the clip or change the value.
            ValueStorage storage;
            void* const value = storage.Make(*member.member->type);
            member.member->type->assign(value, member.step);
            member.member->set(member.self, value);
        } else if (member.hasNumbers) {
            member.seenNumbers = member.numbers + member.shift * m_left;
            member.isSeen = true;
            member.member->set(member.self, &member.seenNumbers);
        }
    }
}

}  // namespace hc
